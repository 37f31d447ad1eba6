import { readWeChatResponse, type WeChatRequest, type WeChatResponse } from './weChatRequest';

const env: Record<string, string | undefined> = import.meta.env;

/** Each value can be set when the app is built. */
const settings = {
  /** Ends in "/". Empty: beside the app, on the server that the page came from. */
  url: env.VITE_WECHAT_URL ?? '',
  appId: env.VITE_WECHAT_APP_ID ?? 'wx5e81b0c2f4a97d36',
  /** The product's own mini program. */
  miniProgramId: env.VITE_WECHAT_MINI_PROGRAM_ID ?? 'gh_70c3d9e1b5a8',
  /** Opened in its place by a WeChat that is too old for mini programs. */
  fallbackUrl: env.VITE_WECHAT_FALLBACK_URL ?? 'https://weixin.qq.com/',
};

const getWeChatUrl = () => settings.url || `${location.origin}/wechat/`;

const longestSilenceMs = 10_000;

/** False where there is no WeChat that knows this app. Fails without an answer. */
export async function registerWeChatApp(): Promise<boolean> {
  const response = await fetch(`${getWeChatUrl()}apps/${settings.appId}`, {
    signal: AbortSignal.timeout(longestSilenceMs),
  });
  // A server without a WeChat may answer with a page of its own.
  const isWeChat = response.headers.get('Content-Type')?.startsWith('application/json');
  return response.ok && isWeChat === true;
}

/** Shows WeChat in the frame and hands it the request as soon as it listens. */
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
