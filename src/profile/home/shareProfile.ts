/*
 * Builds a WeChat mini program card for a profile and sends it. The backend draws the picture from
 * the name, the avatar and up to five lines of text; the card then combines this picture with a
 * title and a path that carries both the shown user and the one who shares. Drawing needs the
 * network, so a loading text covers the wait.
 */
import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { buildMiniProgramPath } from '#/navigation/miniProgramPath';
import { rememberPlace } from '#/navigation/place';
import type { WeChatRequest } from '#/platform/wechat/weChatRequest';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';
import { ScreenshotType } from '#/proto/gen/peltra/upload_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { sendWeChatRequest } from '#/widgets/wechat/weChat';

const maxLines = 5;

/** Shares the profile in WeChat, with a picture that the backend draws. */
export async function shareProfile(profile: GetProfileV2Response): Promise<void> {
  // Taken before the wait and asked after it, so that a card that is finished late isn't sent once
  // the user has moved on.
  const isHere = rememberPlace();
  const card = await showLoadingWhile('生成邀请中…', wrapAsViewState(drawCard(profile)));
  if (isHere()) await awaitViewStateWithToast(card, sendWeChatRequest);
}

async function drawCard(profile: GetProfileV2Response): Promise<WeChatRequest> {
  const { id: userId = '', nickname = '', avatarUrl = '' } = profile.base ?? {};
  // The lines travel as a JSON string inside props, not as a list of their own.
  const { pic } = await peltraClient().callGetScreenShot({
    type: ScreenshotType.PROFILE,
    data: { nickname, avatar: avatarUrl, props: JSON.stringify(listCardLines(profile)) },
  });
  const sharedUserId = getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';
  const page = userId === sharedUserId ? 'pages/profile/index/index' : 'pages/profile/other/index';
  // The cast on the picture changes the type alone: Blob accepts bytes over an ArrayBuffer, while
  // the declared type of the bytes is wider.
  return {
    type: 'shareMiniProgram',
    title: `Hi～欢迎找${nickname}一起玩`,
    path: buildMiniProgramPath(page, { userId, sharedUserId }),
    thumbnail: new Blob([pic as Uint8Array<ArrayBuffer>], { type: 'image/jpeg' }),
  };
}

/** The lines of text on the shared picture. */
export function listCardLines({ base, squad }: GetProfileV2Response): string[] {
  const isMale = base?.gender === GenderOfPeltra.GENDER_MALE;
  const clubName = base?.clubInfo?.name;
  // Ordered by importance, since the end is cut off: what is known about the person comes before
  // the general lines. There are five general ones, enough to fill the card when nothing is known.
  const lines = [
    clubName && `创办者是一位${isMale ? '帅帅的boy' : '酷酷的girl'}`,
    clubName,
    squad?.name,
    '这个人爱好很广泛',
    '多少沾点运动（但不多',
    '神秘的伙伴',
    '要去哪里玩？',
    '有趣活动聚集地',
  ];
  // flatMap drops missing and empty lines, as an empty array adds nothing. This has to happen
  // before the cut, or gaps would use up some of the five places.
  return lines.flatMap((line) => line || []).slice(0, maxLines);
}
