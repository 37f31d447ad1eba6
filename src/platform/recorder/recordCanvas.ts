/** In order of preference: WeChat and all albums can play the first one. */
const types = ['video/mp4;codecs=avc1.42E01F', 'video/mp4', 'video/webm'];
const framesPerSecond = 30;
const bitsPerSecond = 5_000_000;

interface CanvasRecording {
  durationMs: number;
  /** Called for each frame, with the time since the first one. */
  draw(elapsedMs: number): void;
  /** Stops the recording and drops it. */
  signal: AbortSignal;
}

/** Records a video of the canvas. Rejects when the browser can't, or when it is aborted. */
export async function recordCanvas(
  canvas: HTMLCanvasElement,
  { durationMs, draw, signal }: CanvasRecording,
): Promise<File> {
  signal.throwIfAborted();
  draw(0);
  const stream = canvas.captureStream(framesPerSecond);
  let frame = 0;
  try {
    const recorder = new MediaRecorder(stream, {
      mimeType: types.find((type) => MediaRecorder.isTypeSupported(type)),
      videoBitsPerSecond: bitsPerSecond,
    });
    const parts: Blob[] = [];
    recorder.addEventListener('dataavailable', ({ data }) => parts.push(data));
    await new Promise<void>((resolve, reject) => {
      recorder.addEventListener('stop', () => resolve());
      recorder.addEventListener('error', () => reject(new Error('the recorder gave up')));
      signal.addEventListener('abort', () => reject(signal.reason));
      recorder.start();
      const startedAt = performance.now();
      const drawNext = () => {
        const elapsedMs = performance.now() - startedAt;
        draw(Math.min(elapsedMs, durationMs));
        if (elapsedMs < durationMs) frame = requestAnimationFrame(drawNext);
        else recorder.stop();
      };
      frame = requestAnimationFrame(drawNext);
    });
    const film = new File(parts, 'video', { type: recorder.mimeType });
    if (film.size === 0) throw new Error('nothing was recorded');
    return film;
  } finally {
    cancelAnimationFrame(frame);
    for (const track of stream.getTracks()) track.stop();
  }
}
