/*
 * Loads a video file into a muted element outside the document, to read its size and duration or
 * to draw a thumbnail. Both exported functions hand a callback to openVideo, which waits for the
 * metadata, runs the callback and then releases the element, also after an error.
 */
import { drawJpeg, type PixelSize } from './pictures';

export interface VideoFacts extends PixelSize {
  /** Seconds. */
  duration: number;
}

export function readVideoInfo(file: Blob): Promise<VideoFacts> {
  return openVideo(file, async ({ duration, videoWidth, videoHeight }) => ({
    duration,
    width: videoWidth,
    height: videoHeight,
  }));
}

/** The first frame as JPEG. Undefined when the browser can't decode the video track. */
export function createVideoThumbnail(file: Blob, maxSide: number): Promise<File | undefined> {
  return openVideo(file, async (video) => {
    const { videoWidth, videoHeight } = video;
    if (!videoWidth) return undefined;
    await seek(video, 0);
    const scale = Math.min(1, maxSide / Math.max(videoWidth, videoHeight));
    // Rounding up keeps the shorter side at 1 pixel or more: 4000 by 10 with a maxSide of 200
    // becomes 200 by 1.
    const size = { width: Math.ceil(videoWidth * scale), height: Math.ceil(videoHeight * scale) };
    return new File([await drawJpeg(video, size)], 'thumbnail.jpg', { type: 'image/jpeg' });
  });
}

async function openVideo<T>(file: Blob, read: (video: HTMLVideoElement) => Promise<T>): Promise<T> {
  const video = document.createElement('video');
  const url = URL.createObjectURL(file);
  video.muted = true;
  video.playsInline = true;
  video.src = url;
  try {
    await nextEvent(video, 'loadedmetadata');
    // Recordings of a browser have an infinite duration until the player has been at their end.
    if (video.duration === Number.POSITIVE_INFINITY) await seek(video, Number.MAX_SAFE_INTEGER);
    // Without await, the finally block would release the video while the callback still uses it.
    return await read(video);
  } finally {
    // Removing the attribute alone doesn't unload the file; the call of load does.
    video.removeAttribute('src');
    video.load();
    URL.revokeObjectURL(url);
  }
}

async function seek(video: HTMLVideoElement, seconds: number): Promise<void> {
  // The event fires in a later task, so the listener added next can't miss it.
  video.currentTime = seconds;
  await nextEvent(video, 'seeked');
}

function nextEvent(video: HTMLVideoElement, name: string): Promise<unknown> {
  return new Promise((resolve, reject) => {
    video.addEventListener(name, resolve, { once: true });
    video.onerror = () => reject(new Error(`no video: ${video.error?.message}`));
  });
}
