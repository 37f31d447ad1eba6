export interface PixelSize {
  width: number;
  height: number;
}

const smallFile = 1024 * 1024;
/** Of the shorter side, so that a long poster stays readable. */
const largestWidth = 1920;
/** What every browser can draw at once. */
const largestArea = 16_000_000;
const jpegQuality = 0.85;

/** As the picture stands upright. Fails for what is no picture. */
export async function readImageFileSize(file: Blob): Promise<PixelSize> {
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    await new Promise((resolve, reject) => {
      image.onload = resolve;
      image.onerror = () => reject(new Error('no picture that this browser knows'));
    });
    return { width: image.naturalWidth, height: image.naturalHeight };
  } finally {
    URL.revokeObjectURL(image.src);
  }
}

/**
 * A camera's picture as JPEG in a size for screens. Small files stay as they are, and so do moving
 * pictures. Takes much memory for a moment: run one at a time.
 */
export async function compressPicture(file: File, { width, height }: PixelSize): Promise<File> {
  const scale = Math.min(1, largestWidth / Math.min(width, height));
  const resizeWidth = Math.round(width * scale);
  const resizeHeight = Math.round(height * scale);
  const isTooLarge = resizeWidth * resizeHeight > largestArea;
  if (file.size <= smallFile || file.type === 'image/gif' || isTooLarge) return file;

  const picture = await createImageBitmap(file, {
    resizeWidth,
    resizeHeight,
    resizeQuality: 'high',
  });
  const jpeg = await drawJpeg(picture, picture);
  picture.close();
  return jpeg.size < file.size ? new File([jpeg], replaceExtension(file.name)) : file;
}

/** What is transparent becomes white. */
export function drawJpeg(picture: CanvasImageSource, { width, height }: PixelSize): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('no canvas to draw on');
  context.fillStyle = 'white';
  context.fillRect(0, 0, width, height);
  context.drawImage(picture, 0, 0, width, height);
  return canvas.convertToBlob({ type: 'image/jpeg', quality: jpegQuality });
}

function replaceExtension(name: string): string {
  return `${name.replace(/\.[^.]*$/, '')}.jpg`;
}
