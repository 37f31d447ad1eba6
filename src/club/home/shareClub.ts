/*
 * Turns a club into a WeChat request to share a mini program page. `shareClub` runs `drawCard`
 * behind a loading message, and `drawCard` sends the text from `listCardLines` to the backend and
 * wraps the returned picture as the thumbnail. The request is sent only if the user is still at
 * the same place when the card is ready.
 */
import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { buildMiniProgramPath } from '#/navigation/miniProgramPath';
import { rememberPlace } from '#/navigation/place';
import type { WeChatRequest } from '#/platform/wechat/weChatRequest';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { ScreenshotType } from '#/proto/gen/peltra/upload_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { sendWeChatRequest } from '#/widgets/wechat/weChat';

/** Below this number, the card shows an invitation instead of the number of participants. */
const minShownParticipants = 100;

/** Shares the club in WeChat, with a card that the backend draws. */
export async function shareClub(club: GetClubInfoResponse): Promise<void> {
  // Has to be taken before the wait, as it is compared with the place after it.
  const isHere = rememberPlace();
  const card = await showLoadingWhile('分享中…', wrapAsViewState(drawCard(club)));
  // If the user has moved on, the card is dropped, and a failure to draw it goes unmentioned too.
  if (isHere()) await awaitViewStateWithToast(card, sendWeChatRequest);
}

async function drawCard(club: GetClubInfoResponse): Promise<WeChatRequest> {
  const { nickname = '', avatarUrl = '' } = club.profile ?? {};
  const { pic } = await peltraClient().callGetScreenShot({
    type: ScreenshotType.PROFILE,
    data: { nickname, avatar: avatarUrl, props: JSON.stringify(listCardLines(club)) },
  });
  // Empty if no profile of the user is stored, so sharing works without one.
  const sharedUserId = getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';
  return {
    type: 'shareMiniProgram',
    title: nickname,
    path: buildMiniProgramPath('pages/profile/index', { userId: club.clubId, sharedUserId }),
    thumbnail: new Blob([pic as Uint8Array<ArrayBuffer>], { type: 'image/jpeg' }),
  };
}

/** The lines of text on the card. */
export function listCardLines({ profile, participantsCount }: GetClubInfoResponse): string[] {
  // Every other value, also an unspecified one or a missing profile, takes the second wording.
  const isMale = profile?.gender === GenderOfPeltra.GENDER_MALE;
  const lines = [
    `创办者是一位${isMale ? '帅帅的boy' : '酷酷的girl'}`,
    profile?.nickname,
    participantsCount < minShownParticipants
      ? '一起去哪儿玩？'
      : `给${participantsCount}个伙伴带来了快乐`,
    profile?.clubInfo?.division?.name,
    '有趣活动聚集地',
  ];
  // Drops undefined and empty lines. A club without a nickname and a city has three lines left.
  return lines.flatMap((line) => line || []);
}
