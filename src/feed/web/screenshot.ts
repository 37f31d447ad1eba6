import type { WeChatScene } from '#/platform/wechat/weChatRequest';

interface ScreenshotOptions {
  /** The whole visible page by default. */
  rect?: { x: number; y: number; width: number; height: number };
  /** From 0 to 100. */
  quality: number;
  /** Waits for pending changes of the page. */
  afterScreenUpdates: boolean;
  /** In pixels. The height follows from it. */
  snapshotWidth: number;
}

const drawingTimeoutMs = 10_000;

/**
 * The page draws its own screenshot, since browsers don't allow it for pages of another host. It gets `{ takeScreenshot
 * }` and answers with a PNG. Undefined without an answer.
 */
export function takeWebViewScreenshot(
  port: MessagePort,
  options: ScreenshotOptions,
): Promise<Blob | undefined> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, drawingTimeoutMs);
    port.onmessage = ({ data }) => {
      clearTimeout(timer);
      resolve(data instanceof Blob && data.type === 'image/png' ? data : undefined);
    };
    port.postMessage({ takeScreenshot: options });
  });
}

/** Reads `{ takeScreenshot: options }`. Undefined without options. */
export function parseScreenshotOptions(request: unknown): ScreenshotOptions | undefined {
  const { takeScreenshot } = Object(request) as Record<string, unknown>;
  if (typeof takeScreenshot !== 'object' || takeScreenshot === null) return undefined;
  const { rect, quality, afterScreenUpdates, snapshotWidth } = takeScreenshot as Options;
  const options = {
    quality: Math.trunc(parseNumberOption(quality, 80)),
    afterScreenUpdates: parseBoolOption(afterScreenUpdates),
    snapshotWidth: parseNumberOption(snapshotWidth, 400),
  };
  if (typeof rect !== 'object' || rect === null) return options;
  const { x, y, width, height } = rect as Options;
  return {
    ...options,
    rect: {
      x: parseNumberOption(x, 0),
      y: parseNumberOption(y, 0),
      width: parseNumberOption(width, 0),
      height: parseNumberOption(height, 0),
    },
  };
}

type Options = Record<string, unknown>;

/** Some pages send numbers as text. */
function parseNumberOption(value: unknown, fallback: number): number {
  const text = String(value ?? '').trim();
  const number = Number(text);
  return text !== '' && Number.isFinite(number) ? number : fallback;
}

function parseBoolOption(value: unknown): boolean {
  return String(value) !== 'false';
}

export function parseSharedScene(request: unknown): WeChatScene {
  const { sharedScene } = Object(request) as Record<string, unknown>;
  return sharedScene === 'timeline' ? 'timeline' : 'chat';
}
