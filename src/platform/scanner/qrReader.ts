import type { DecodeJob } from './qrDecoder';

/** The code usually fills about a third of the camera's view. */
const frameSizes = [600];
const pictureSizes = [640, 1280, 2560];

/** Reads QR codes in a worker, so that the video doesn't stutter. */
export class QrReader {
  private readonly worker = new Worker(new URL('./qrDecoder.ts', import.meta.url), {
    type: 'module',
  });

  /** Reads the square in the middle of the current frame. */
  async readFrame(video: HTMLVideoElement): Promise<string | undefined> {
    const { videoWidth, videoHeight } = video;
    const side = Math.min(videoWidth, videoHeight);
    const left = (videoWidth - side) / 2;
    const top = (videoHeight - side) / 2;
    // The first frames can't be read yet.
    const picture = await createImageBitmap(video, left, top, side, side).catch(() => undefined);
    return picture && this.read(picture, frameSizes);
  }

  /** Undefined also when the file isn't a picture. */
  async readPicture(file: Blob): Promise<string | undefined> {
    const picture = await createImageBitmap(file).catch(() => undefined);
    return picture && this.read(picture, pictureSizes);
  }

  dispose(): void {
    this.worker.terminate();
  }

  private read(picture: ImageBitmap, sizes: readonly number[]): Promise<string | undefined> {
    const { port1, port2 } = new MessageChannel();
    const job: DecodeJob = { picture, sizes };
    return new Promise((resolve, reject) => {
      port1.onmessage = ({ data }) => resolve(data);
      this.worker.onerror = () => reject(new Error('the decoder did not load'));
      this.worker.postMessage(job, [picture, port2]);
    });
  }
}
