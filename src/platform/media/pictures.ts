export interface PixelSize {
  width: number;
  height: number;
}

/** Of the shorter side, so that a long poster stays readable. */
const largestWidth = 1920;
/** What every browser can draw at once. */
const largestArea = 16_000_000;
const jpegQuality = 0.85;

/** Pictures tell their size at their start. */
const headLength = 256 * 1024;

/** As the picture stands upright. Fails for what is no picture. */
export async function readImageFileSize(file: Blob): Promise<PixelSize> {
  if (file.size <= headLength) return measure(file);
  // Phones take seconds to load nine whole photos. Some formats open only as a whole.
  return measure(file.slice(0, headLength, file.type)).catch(() => measure(file));
}

async function measure(file: Blob): Promise<PixelSize> {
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

let lastDrawing: Promise<unknown> = Promise.resolve();

/**
 * The picture as JPEG in a size for screens. It is always drawn anew, because phones write into their
 * pictures where and with what they were taken. Moving pictures know nothing of this and stay as they
 * are. One at a time: each takes much memory for a moment.
 */
export function redrawPicture(file: File, size: PixelSize): Promise<File> {
  const drawing = lastDrawing.then(() => drawAnew(file, size));
  lastDrawing = drawing.catch(() => {});
  return drawing;
}

async function drawAnew(file: File, { width, height }: PixelSize): Promise<File> {
  if (await isGif(file)) return new File([file], file.name, { type: 'image/gif' });
  const scale = Math.min(
    1,
    largestWidth / Math.min(width, height),
    Math.sqrt(largestArea / (width * height)),
  );
  const picture = await createImageBitmap(file, {
    resizeWidth: Math.max(1, Math.round(width * scale)),
    resizeHeight: Math.max(1, Math.round(height * scale)),
    resizeQuality: 'high',
  });
  const jpeg = await drawJpeg(picture, picture);
  picture.close();
  return new File([jpeg], replaceExtension(file.name), { type: jpeg.type });
}

/** Names and types of files are what somebody has called them. */
async function isGif(file: Blob): Promise<boolean> {
  return (await file.slice(0, 4).text()) === 'GIF8';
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
