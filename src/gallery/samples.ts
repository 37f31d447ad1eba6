function draw(width: number, height: number, from: string, to: string): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs><path fill="url(#g)" d="M0 0h${width}v${height}H0z"/><path fill="#0ac896" d="M0 ${height}l${width * 0.35}-${height * 0.45} ${width * 0.2} ${height * 0.2} ${width * 0.15}-${height * 0.12}L${width} ${height}z"/></svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

export const pictures = {
  wide: draw(640, 400, '#74ffbb', '#ffffff'),
  tall: draw(480, 720, '#bbe9f6', '#fff6d8'),
  square: draw(300, 300, '#ffe60f', '#ffb27a'),
};
