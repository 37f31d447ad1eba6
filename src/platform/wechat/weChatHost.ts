import { readWeChatResponse, type WeChatRequest, type WeChatResponse } from './weChatRequest';

const env: Record<string, string | undefined> = import.meta.env;

/** Each value can be set at build time. */
const settings = {
  /** Ends in "/". When empty, `/wechat/` on the app's own server. */
  url: env.VITE_WECHAT_URL ?? '',
  appId: env.VITE_WECHAT_APP_ID ?? 'wx5e81b0c2f4a97d36',
  /** The product's own mini program. */
  miniProgramId: env.VITE_WECHAT_MINI_PROGRAM_ID ?? 'gh_70c3d9e1b5a8',
  /** For a WeChat that is too old for mini programs. */
  fallbackUrl: env.VITE_WECHAT_FALLBACK_URL ?? 'https://weixin.qq.com/',
};

const getWeChatUrl = () => settings.url || `${location.origin}/wechat/`;

const answerTimeoutMs = 10_000;

/** Returns false when there is no WeChat that knows this app. Rejects without an answer. */
export async function registerWeChatApp(): Promise<boolean> {
  const response = await fetch(`${getWeChatUrl()}apps/${settings.appId}`, {
    signal: AbortSignal.timeout(answerTimeoutMs),
  });
  // A server without WeChat may answer with an HTML page.
  const isWeChat = response.headers.get('Content-Type')?.startsWith('application/json');
  return response.ok && isWeChat === true;
}

/** Loads WeChat in the frame and sends it the request when it is ready. Returns the function that disconnects. */
export function connectToWeChat(
  frame: HTMLIFrameElement,
  request: WeChatRequest,
  { onReady, onResponse }: { onReady(): void; onResponse(response: WeChatResponse): void },
): () => void {
  const { appId, miniProgramId, fallbackUrl } = settings;
  const { href, origin } = new URL(getWeChatUrl());

  function receive(event: MessageEvent): void {
    const { contentWindow } = frame;
    if (!contentWindow || event.source !== contentWindow || event.origin !== origin) return;
    if (event.data !== 'ready') {
      onResponse(readWeChatResponse(request, event.data));
      return;
    }
    contentWindow.postMessage({ appId, miniProgramId, fallbackUrl, request }, origin);
    onReady();
  }

  window.addEventListener('message', receive);
  frame.src = href;
  return () => window.removeEventListener('message', receive);
}
