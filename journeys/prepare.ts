import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Byte, Encoder } from '@nuintun/qrcode';

const folder = join(import.meta.dirname, '../node_modules/.cache/peltra-journeys');

/** The built gallery of the developers. */
export const galleryFolder = join(folder, 'gallery');
/** The browser's camera sees this clip: the QR code of a login that has expired. */
export const cameraClip = join(folder, 'camera.y4m');

/** Runs once before all journeys, since it takes several seconds. */
export default async function prepare(): Promise<void> {
  // Imported here, since the journeys need only the names above.
  const { buildGallery } = await import('../scripts/buildGallery.ts');
  await mkdir(folder, { recursive: true });
  await writeFile(cameraClip, filmCode('peltra://login?token=of-yesterday'));
  await buildGallery(galleryFolder);
}

/** Makes a clip of one frame. */
function filmCode(text: string): Buffer {
  const width = 640;
  const height = 480;
  const dot = 8;
  const code = new Encoder().encode(new Byte(text));
  const left = (width - code.size * dot) / 2;
  const top = (height - code.size * dot) / 2;
  const frame = Buffer.alloc(width * height * 1.5, 128).fill(255, 0, width * height);
  for (let y = 0; y < code.size * dot; y++) {
    for (let x = 0; x < code.size * dot; x++) {
      const isDark = code.get(Math.floor(x / dot), Math.floor(y / dot));
      if (isDark) frame[(top + y) * width + left + x] = 0;
    }
  }
  const header = `YUV4MPEG2 W${width} H${height} F10:1 C420jpeg\nFRAME\n`;
  return Buffer.concat([Buffer.from(header), frame]);
}
