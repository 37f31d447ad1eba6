import { QrReader } from './qrReader';

const pauseMs = 100;

/**
 * Shows the back camera in the video and calls `onCode` for each QR code that it sees, repeatedly, until the signal
 * aborts. Rejects when no camera can be opened.
 */
export async function scanWithCamera(
  video: HTMLVideoElement,
  onCode: (text: string) => void,
  signal: AbortSignal,
): Promise<void> {
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
  });
  const reader = new QrReader();
  try {
    video.srcObject = stream;
    while (!signal.aborted) {
      if (video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) {
        const text = await reader.readFrame(video);
        if (text && !signal.aborted) onCode(text);
      }
      await new Promise((resolve) => setTimeout(resolve, pauseMs));
    }
  } finally {
    reader.dispose();
    for (const track of stream.getTracks()) track.stop();
  }
}
