/** Draws a part of the window into a PNG. Embeds styles and pictures, since an SVG image can't load any. */
export async function drawPage({ rect, quality, afterScreenUpdates, snapshotWidth }) {
  // Waits for the next frame, so that changes made just before the call are included.
  if (afterScreenUpdates) await new Promise(requestAnimationFrame);
  const { x, y, width, height } = rect ?? { x: 0, y: 0, width: innerWidth, height: innerHeight };
  if (width <= 0 || height <= 0) return null;

  const drawing = new Image();
  // The rect counts from the window's corner, but the copy starts at the top of the page, so the
  // scroll offset is added. With y 100 and scrollY 300, the copy moves up by 400.
  drawing.src =
    toDataUrl(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <foreignObject x="${-x - scrollX}" y="${-y - scrollY}" width="${innerWidth}" height="${document.body.scrollHeight}">
      ${await copyPage()}
    </foreignObject>
  </svg>`);
  await drawing.decode();

  const canvas = document.createElement('canvas');
  canvas.width = snapshotWidth;
  // Keeps the proportions: a part of 300 by 400 with snapshotWidth 750 becomes 750 by 1000.
  canvas.height = Math.round((height * snapshotWidth) / width);
  canvas.getContext('2d').drawImage(drawing, 0, 0, canvas.width, canvas.height);
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/png', quality / 100));
}

/**
 * Escaping is needed because a "#", as in a CSS colour, would otherwise end the data URL.
 */
const toDataUrl = (svg) => `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;

async function copyPage() {
  const body = document.body.cloneNode(true);
  const rules = [...document.styleSheets].flatMap(({ cssRules }) => [...cssRules]);
  const style = document.createElement('style');
  style.textContent = rules.map(({ cssText }) => cssText).join('\n');
  body.prepend(style);
  // Pictures must be replaced before the copy is turned into text, or it would still hold their
  // addresses.
  await Promise.all([...body.querySelectorAll('img')].map(embedPicture));
  // SVG must be well-formed XML, which innerHTML doesn't guarantee: it leaves tags such as img
  // unclosed.
  return new XMLSerializer().serializeToString(body);
}

/** Leaves out pictures that their server doesn't share with other hosts. */
async function embedPicture(image) {
  try {
    const response = await fetch(image.src);
    const reader = new FileReader();
    reader.readAsDataURL(await response.blob());
    await new Promise((resolve) => reader.addEventListener('loadend', resolve));
    image.src = reader.result;
  } catch {
    image.remove();
  }
}
