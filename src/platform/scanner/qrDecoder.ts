import { type BitMatrix, binarize, Decoder, Detector, grayscale } from '@nuintun/qrcode';

export interface DecodeJob {
  picture: ImageBitmap;
  /**
   * The picture is scaled to each of these lengths of its longer side, since a code that is blurred in one size may be
   * sharp in another.
   */
  sizes: readonly number[];
}

const detector = new Detector();
const decoder = new Decoder();

addEventListener('message', ({ data, ports }: MessageEvent<DecodeJob>) => {
  ports[0]?.postMessage(decode(data));
  data.picture.close();
});

function decode({ picture, sizes }: DecodeJob): string | undefined {
  const longerSide = Math.max(picture.width, picture.height);
  const scales = new Set(sizes.map((size) => Math.min(1, size / longerSide)));
  for (const scale of scales) {
    const text = findCode(binarizePicture(picture, scale));
    if (text) return text;
  }
}

function binarizePicture(picture: ImageBitmap, scale: number): BitMatrix {
  const width = Math.max(1, Math.round(picture.width * scale));
  const height = Math.max(1, Math.round(picture.height * scale));
  const context = new OffscreenCanvas(width, height).getContext('2d');
  if (!context) throw new Error('no canvas to read from');
  context.fillStyle = 'white';
  context.fillRect(0, 0, width, height);
  context.drawImage(picture, 0, 0, width, height);
  return binarize(grayscale(context.getImageData(0, 0, width, height)), width, height);
}

/** Tries all candidates: many patterns look like the corners of a code. */
function findCode(matrix: BitMatrix): string | undefined {
  const candidates = detector.detect(matrix);
  for (let next = candidates.next(); !next.done; next = candidates.next(false)) {
    try {
      return decoder.decode(next.value.matrix).content;
    } catch {}
  }
}
