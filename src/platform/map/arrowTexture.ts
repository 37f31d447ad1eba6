/** Texture pixels for each CSS pixel. */
export const textureScale = 2;

/** CSS pixels between two arrows. The width of the texture, which the map repeats along the line. */
const arrowDistance = 32;

/** One white arrow in the direction of the line, on the line's colour. */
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
