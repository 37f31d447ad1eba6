import { writeFile } from 'node:fs/promises';
import { type Page, test } from '@playwright/test';

/** Exif data: turn the picture clockwise by 90 degrees. */
const turned = 'ffe1002245786966000049492a0008000000010012010300010000000600000000000000';

/**
 * Makes a photo as an upright phone stores it: lying on its side, with Exif data to turn it. The upper half is noise,
 * the lower half black. Returns the file's path.
 */
export async function takePhoto(page: Page, width: number, height: number): Promise<string> {
  const dataUrl = await page.evaluate(
    ([width, height]) => {
      const canvas = Object.assign(document.createElement('canvas'), { width, height });
      const context = canvas.getContext('2d') as CanvasRenderingContext2D;
      const grain = context.createImageData(width, height / 2);
      for (let index = 0; index < grain.data.length; index++) {
        grain.data[index] = index % 4 === 3 ? 255 : Math.random() * 255;
      }
      context.putImageData(grain, 0, 0);
      return canvas.toDataURL('image/jpeg', 0.9);
    },
    [width, height] as const,
  );
  const jpeg = decode(dataUrl);
  const startLength = 2;
  return saveFile('photo.jpg', [
    jpeg.subarray(0, startLength),
    Buffer.from(turned, 'hex'),
    jpeg.subarray(startLength),
  ]);
}

/** Makes a clip of less than a second. Returns the file's path. */
export async function recordVideo(page: Page, width: number, height: number): Promise<string> {
  const dataUrl = await page.evaluate(
    async ([width, height]) => {
      const canvas = Object.assign(document.createElement('canvas'), { width, height });
      const context = canvas.getContext('2d') as CanvasRenderingContext2D;
      const recorder = new MediaRecorder(canvas.captureStream());
      const parts: Blob[] = [];
      recorder.ondataavailable = ({ data }) => parts.push(data);
      const end = new Promise((resolve) => {
        recorder.onstop = resolve;
      });
      recorder.start(20);
      // On a busy machine the recorder starts late: go on until the clip has pictures.
      const emptyLength = 200;
      for (let frame = 0; frame < 10 || new Blob(parts).size <= emptyLength; frame++) {
        context.fillStyle = `hsl(${frame * 20} 80% 50%)`;
        context.fillRect(0, 0, width, height);
        await new Promise(requestAnimationFrame);
      }
      recorder.stop();
      await end;
      const reader = new FileReader();
      reader.readAsDataURL(new Blob(parts, { type: recorder.mimeType }));
      await new Promise((resolve) => {
        reader.onload = resolve;
      });
      return String(reader.result);
    },
    [width, height] as const,
  );
  return saveFile('clip.webm', [decode(dataUrl)]);
}

function decode(dataUrl: string): Buffer {
  return Buffer.from(dataUrl.slice(dataUrl.lastIndexOf(',') + 1), 'base64');
}

async function saveFile(name: string, parts: Buffer[]): Promise<string> {
  const path = test.info().outputPath(name);
  await writeFile(path, Buffer.concat(parts));
  return path;
}
