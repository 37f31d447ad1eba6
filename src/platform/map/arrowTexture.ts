/** Pixels of the picture for one of the screen. */
export const textureScale = 2;

/** Between two arrows, in pixels of the screen; lines repeat their texture only by such lengths. */
const arrowDistance = 32;

/** One white arrow on the colour of the line, which points along it. */
export function drawArrowTexture(color: string, width: number): ImageData {
  const canvas = document.createElement('canvas');
  canvas.width = arrowDistance * textureScale;
  canvas.height = width * textureScale;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('no canvas to draw on');
  context.scale(textureScale, textureScale);
  context.fillStyle = color;
  context.fillRect(0, 0, arrowDistance, width);
  const reach = width / 4;
  context.translate(arrowDistance / 2, width / 2);
  context.moveTo(-reach / 2, -reach);
  context.lineTo(reach / 2, 0);
  context.lineTo(-reach / 2, reach);
  context.strokeStyle = 'white';
  context.lineWidth = 1.5;
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.stroke();
  return context.getImageData(0, 0, canvas.width, canvas.height);
}
