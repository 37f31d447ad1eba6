/*
 * Builds the table of functions that a page in a frame can call through the bridge. The key is the
 * name in the call, and what a handler returns or resolves to becomes the `result` of the answer.
 * Both screenshot handlers use `takeScreenshot`, which asks the page for a picture over the port
 * of the call.
 */
import { describeRpcError } from '#/data/viewState';
import { saveImageToGallery } from '#/platform/album/album';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { askForSavingTap } from '#/widgets/media/saveMedia';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';
import { shareImageToWeChat } from '#/widgets/wechat/weChat';
import type { BridgeHandler } from './bridge';
import { parseScreenshotOptions, parseSharedScene, takeWebViewScreenshot } from './screenshot';

/** Don't rename these: web pages outside the app call them by name. */
export function createBridgeHandlers(closePage: () => void): Record<string, BridgeHandler> {
  // The shorthand entries take their key from the constant or function, so renaming one of those
  // also changes the name for the pages.
  return {
    takeScreenshotAndShareToWeChat,
    exit: closePage,
    takeScreenshotAndSaveToAlbum,
    // Looked up at each call, so the page gets the token of that moment.
    getSession: () => getService(AppSession).token,
    getUserInfo,
  };
}

const takeScreenshotAndShareToWeChat: BridgeHandler = async ([request], port) => {
  showLoadingToast({ message: '正在生成图片' });
  try {
    const picture = await takeScreenshot('takeScreenshotAndShareToWeChat', request, port);
    // Without a picture, `takeScreenshot` has already shown a toast.
    if (picture) await shareImageToWeChat(picture, parseSharedScene(request));
  } catch (error) {
    // The error must end here. The bridge answers only after the handler has resolved, so a
    // rejection would leave the page waiting.
    console.warn('a screenshot was not shared:', error);
    showTextToast(describeRpcError(error));
  } finally {
    // Also runs without a picture or after an error, so the loading toast doesn't stay.
    hideLoadingToast();
  }
};

const takeScreenshotAndSaveToAlbum: BridgeHandler = async ([request], port) => {
  showLoadingToast({ message: '正在保存到相册' });
  try {
    const picture = await takeScreenshot('takeScreenshotAndSaveToAlbum', request, port);
    if (picture && (await saveImageToGallery(picture, askForSavingTap)))
      showTextToast('已保存到相册');
  } catch (error) {
    console.warn('a screenshot was not saved:', error);
    showTextToast('没有保存成功，请稍后重试');
  } finally {
    hideLoadingToast();
  }
};

/** Shows a toast and returns undefined when it fails. */
async function takeScreenshot(
  handler: string,
  request: unknown,
  port: MessagePort,
): Promise<Blob | undefined> {
  const options = parseScreenshotOptions(request);
  if (!options) {
    showTextToast(`${handler} 参数错误`);
    return undefined;
  }
  // Undefined if the page doesn't answer within ten seconds or answers with something other than a
  // PNG.
  const picture = await takeWebViewScreenshot(port, options);
  if (!picture) showTextToast('获取图片失败');
  return picture;
}

/** A JSON text without unknown fields. */
async function getUserInfo(): Promise<string> {
  const profile = getService(UserProfileStore).getCurrentUserProfile();
  const { data } = await getService(UserStateService).loadManagedClubAndSetHeader();
  // `JSON.stringify` drops undefined fields but keeps null. Without a profile and a club the text
  // is `{"club":{"id":null}}`.
  return JSON.stringify({
    id: profile?.id,
    nickname: profile?.nickname,
    avatarUrl: profile?.avatarUrl,
    club: { id: data?.club.clubId ?? null },
  });
}
