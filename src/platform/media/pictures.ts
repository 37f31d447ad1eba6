export interface PixelSize {
  width: number;
  height: number;
}

/** In pixels. Limits the shorter side, so that a long poster stays readable. */
const maxShorterSide = 1920;
/** In pixels. Every browser can draw a canvas of this size. */
const maxArea = 16_000_000;
const jpegQuality = 0.85;

/** Enough bytes to find the size of most pictures. */
const headLength = 256 * 1024;

/** The size after the EXIF rotation. Rejects when the file isn't a picture. */
export async function readImageFileSize(file: Blob): Promise<PixelSize> {
  if (file.size <= headLength) return measure(file);
  // Phones take seconds to load nine whole photos. Some formats can only be decoded as a whole.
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
 * Compresses a picture to a JPEG in screen size. Always encodes it again, since photos contain place and device in
 * their metadata. GIFs have no such metadata and stay as they are. Runs one at a time, since each takes much memory.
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
    maxShorterSide / Math.min(width, height),
    Math.sqrt(maxArea / (width * height)),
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

/** Reads the content, since the name and the type of a file can be wrong. */
async function isGif(file: Blob): Promise<boolean> {
  return (await file.slice(0, 4).text()) === 'GIF8';
}

/** Transparent parts become white. */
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
