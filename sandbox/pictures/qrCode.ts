import { Byte, Encoder } from '@nuintun/qrcode';

/** Scanners need this much white around a code. */
const margin = 4;

/** Returns the QR code as a data URL. */
export function drawQrCode(text: string): string {
  const code = new Encoder({ level: 'M' }).encode(new Byte(text));
  const side = code.size + 2 * margin;
  let dots = '';
  for (let y = 0; y < code.size; y++) {
    for (let x = 0; x < code.size; x++) {
      if (code.get(x, y)) dots += `M${x + margin} ${y + margin}h1v1h-1z`;
    }
  }
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${side * 8}" height="${side * 8}" viewBox="0 0 ${side} ${side}" shape-rendering="crispEdges"><path fill="#fff" d="M0 0h${side}v${side}H0z"/><path d="${dots}"/></svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
