export const appIconUrl = '/app_icon.svg';

/** Reads a colour or font of `tokens.css`. */
export type Look = (token: string) => string;

export function readLook(): Look {
  const styles = getComputedStyle(document.documentElement);
  return (token) => styles.getPropertyValue(token).trim();
}

/** Must be shorter than the loading indicator, which hides after ten seconds. */
const loadTimeoutMs = 8000;

/** Resolves with undefined on an error or a timeout: the poster is drawn without the picture. */
export async function loadPicture(url: string): Promise<HTMLImageElement | undefined> {
  const picture = new Image();
  // Without CORS, a picture from another origin would taint the canvas, and it couldn't be exported.
  picture.crossOrigin = 'anonymous';
  picture.src = url;
  const decoded = picture.decode().then(
    () => picture,
    () => undefined,
  );
  const isLate = new Promise<undefined>((resolve) => setTimeout(resolve, loadTimeoutMs));
  return Promise.race([decoded, isLate]);
}

interface PosterSize {
  width: number;
  height: number;
  /** Pixels per point. */
  scale: number;
}

/** `draw` uses points as units. */
export async function renderPoster(
  { width, height, scale }: PosterSize,
  type: 'image/jpeg' | 'image/png',
  draw: (context: CanvasRenderingContext2D) => void,
): Promise<File> {
  const canvas = document.createElement('canvas');
  canvas.width = scale * width;
  canvas.height = scale * height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('no canvas to draw on');
  context.scale(scale, scale);
  draw(context);
  const poster = await new Promise<Blob | null>((resolve) => {
    canvas.toBlob(resolve, type, 0.92);
  });
  if (!poster) throw new Error('the picture was not written');
  return new File([poster], 'poster', { type });
}

interface Font {
  size: number;
  weight?: number;
}

export function setFont(context: CanvasRenderingContext2D, { size, weight = 400 }: Font): void {
  context.font = `${weight} ${size}px ${readLook()('--font-family')}`;
}

interface Writing extends Font {
  x: number;
  y: number;
  color: string | CanvasGradient;
  align?: CanvasTextAlign;
  /** The maximum width. A longer text ends in an ellipsis. */
  room?: number;
  outline?: { color: string; width: number };
}

/** Returns the width of the text. */
export function writeText(
  context: CanvasRenderingContext2D,
  text: string,
  { x, y, color, align = 'left', room, outline, ...font }: Writing,
): number {
  setFont(context, font);
  context.textAlign = align;
  const shown = room === undefined ? text : shorten(context, text, room);
  if (outline) {
    context.lineJoin = 'round';
    context.lineWidth = outline.width;
    context.strokeStyle = outline.color;
    context.strokeText(shown, x, y);
  }
  context.fillStyle = color;
  context.fillText(shown, x, y);
  return context.measureText(shown).width;
}

function shorten(context: CanvasRenderingContext2D, text: string, width: number): string {
  const letters = [...text];
  const isTooLong = () => context.measureText(`${letters.join('')}…`).width > width;
  if (context.measureText(text).width <= width) return text;
  while (letters.length > 1 && isTooLong()) letters.pop();
  return `${letters.join('')}…`;
}

/** Draws the app's icon and name. `size` is the size of the icon. */
export function drawBrand(
  context: CanvasRenderingContext2D,
  icon: CanvasImageSource | undefined,
  { x, y, size, ...look }: Pick<Writing, 'x' | 'y' | 'size' | 'color' | 'outline'>,
): void {
  context.save();
  context.beginPath();
  context.roundRect(x, y, size, size, size * 0.275);
  context.clip();
  if (icon) context.drawImage(icon, x, y, size, size);
  context.restore();
  const name = { x: x + size * 1.25, y: y + size * 0.725, size: size * 0.6, weight: 900 };
  writeText(context, 'Peltra', { ...look, ...name });
}

export function fillBox(
  context: CanvasRenderingContext2D,
  [x, y, width, height]: [number, number, number, number],
  radius: number,
): void {
  context.beginPath();
  context.roundRect(x, y, width, height, radius);
  context.fill();
}
