import { navigation } from '#/navigation/navigator';
import { shareByPhone } from '#/platform/share/shareByPhone';
import { registerWeChatApp } from '#/platform/wechat/weChatHost';
import {
  type WeChatRequest,
  type WeChatResponse,
  type WeChatScene,
  weChatCancelled,
} from '#/platform/wechat/weChatRequest';
import { deliverWeChatResponse } from '#/platform/wechat/weChatResponses';
import { hideLoadingToast, showTextToast } from '../toast/toasts';

/** Loaded on demand. */
const loadWeChatPage = () => import('./WeChatPage');

/** Shows a toast and returns false if WeChat can't be reached. The requests below call this themselves. */
export async function ensureWeChatRegistered(): Promise<boolean> {
  try {
    const [isRegistered] = await Promise.all([registerWeChatApp(), loadWeChatPage()]);
    if (isRegistered) return true;
    showTextToast('请先安装微信');
  } catch (error) {
    console.debug('WeChat out of reach', error);
    showTextToast('微信打不开，请检查网络后重试');
  }
  return false;
}

/** Opens WeChat and resolves with the user's response there; undefined if WeChat can't be reached. */
export async function askWeChat(request: WeChatRequest): Promise<WeChatResponse | undefined> {
  if (!(await ensureWeChatRegistered())) return undefined;
  const { WeChatPage } = await loadWeChatPage();
  // The WeChat page covers the app, so the loading indicator must not stay.
  hideLoadingToast();
  const answer = await navigation.pushOverlay<WeChatResponse>(<WeChatPage request={request} />, {
    closesOnBarrierTap: false,
    motion: 'page',
  });
  const response = answer ?? { type: request.type, errorCode: weChatCancelled };
  deliverWeChatResponse(response);
  return response;
}

/** Resolves with true if WeChat got the request. The user's response goes to the response handlers. */
export async function sendWeChatRequest(request: WeChatRequest): Promise<boolean> {
  return (await askWeChat(request)) !== undefined;
}

/** The response contains the authorisation code of the user's WeChat account. */
export function sendWeChatAuthRequest(): Promise<boolean> {
  const state = btoa(String.fromCharCode(...crypto.getRandomValues(new Uint8Array(16))));
  return sendWeChatRequest({ type: 'authorise', scope: 'snsapi_userinfo', state });
}

export function shareImageToWeChat(image: Blob, scene: WeChatScene): Promise<boolean> {
  const { type } = image;
  const extension = type === 'image/png' ? 'png' : 'jpeg';
  return shareFile(new File([image], `Peltra-${Date.now()}.${extension}`, { type }), scene);
}

/** Shares the file as a text file. */
export function shareFileToWeChat(file: Blob): Promise<boolean> {
  return shareFile(new File([file], `${Date.now()}.txt`, { type: 'text/plain' }), 'chat');
}

async function shareFile(file: File, scene: WeChatScene): Promise<boolean> {
  return (await shareByPhone(file)) || sendWeChatRequest({ type: 'shareFile', file, scene });
}

export function openWeChatMiniProgram(path: string): Promise<boolean> {
  return sendWeChatRequest({ type: 'openMiniProgram', path });
}

export function openWeChatApp(): Promise<boolean> {
  return sendWeChatRequest({ type: 'openApp' });
}
