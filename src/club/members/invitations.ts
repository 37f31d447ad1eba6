/*
 * Invites members, coaches and managers to a club by sharing mini program cards in WeChat. Coach
 * and manager cards first need an invite code from the backend for their role, while a member card
 * just points at a profile. All three paths end in `sendCard`, which finds a picture, asks WeChat
 * and announces the change to the club once the card is sent.
 */
import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { buildMiniProgramPath } from '#/navigation/miniProgramPath';
import { rememberPlace } from '#/navigation/place';
import { drawJpeg } from '#/platform/media/pictures';
import { weChatCancelled } from '#/platform/wechat/weChatRequest';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ScreenshotType } from '#/proto/gen/peltra/upload_pb';
import { tellChange } from '#/services/changes';
import { showImageHeaderDialog } from '#/widgets/dialog/imageHeaderDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { askWeChat } from '#/widgets/wechat/weChat';
import type { ClubArgs, ClubMembersPageArgs, ClubNameArgs } from '../routes';
import invitationUrl from './assets/invitation.svg';
import managersUrl from './assets/managers.svg';

/* Invitations are cards in WeChat. Each function resolves with true if a card was sent: then refresh the list. */

export async function inviteMember(club: ClubMembersPageArgs): Promise<boolean> {
  const { clubID, clubName, clubUserID } = club;
  // The card's path is built from this id, so without it there is nothing to share. The check
  // comes before the loading display starts.
  if (!clubUserID) {
    showTextToast('俱乐部不存在');
    return false;
  }
  const card = {
    title: `${clubName}邀请您加入`,
    path: buildMiniProgramPath('pages/profile/index', { userId: clubUserID }),
  };
  return showLoadingWhile('分享中...', sendCard(clubID, card, '分享邀请链接失败'));
}

export function inviteCoach({ clubID, clubName }: ClubNameArgs): Promise<boolean> {
  async function send() {
    // Taken before the first wait, because afterwards the user may have moved on to another page.
    const isHere = rememberPlace();
    const inviteCode = await fetchInviteCode(clubID, ClubStuffRole.COACH);
    // An empty code means a failed request or an answer without a code. A card without a code
    // would be useless, so none is sent.
    if (!inviteCode) return false;
    const card = {
      title: `${clubName}邀请你成为教练`,
      path: buildMiniProgramPath('packages/club/pages/coach/invite/index', {
        club: clubName,
        clubId: clubID,
        inviteCode,
      }),
    };
    // If the user has left in the meantime, the result is false and WeChat isn't opened.
    return isHere() && sendCard(clubID, card, '分享失败');
  }
  return showLoadingWhile('生成邀请链接...', send());
}

export async function inviteManager(club: ClubArgs): Promise<boolean> {
  const answer = await showImageHeaderDialog(managersUrl, {
    buttonLabel: '邀请管理员',
    sideMargin: 40,
    closesOnBarrierTap: true,
  });
  // Only the button's answer, 'right', goes on. Otherwise the `&&` ends with false before anything
  // is loaded.
  return answer === 'right' && showLoadingWhile('生成邀请中...', sendManagerCard(club));
}

async function sendManagerCard(club: ClubArgs): Promise<boolean> {
  const { clubID: clubId, clubName } = club;
  const isHere = rememberPlace();
  const inviteCode = await fetchInviteCode(clubId, ClubStuffRole.MANAGER);
  if (!inviteCode) return false;
  // The picture is requested only after the code has arrived, so a failed code costs no drawing.
  const card = {
    title: `${clubName}|邀请你成为俱乐部管理员`,
    path: buildMiniProgramPath('packages/club/pages/club-stuff-invitation/club-stuff-invitation', {
      clubId,
      clubName,
      inviteCode,
    }),
    thumbnail: await fetchManagerPicture(club),
  };
  // Checked after both waits, for the code and for the picture, since the user may leave during
  // either.
  return isHere() && sendCard(clubId, card, '创建邀请链接失败');
}

/** Empty after a failure, which is shown in a toast. */
async function fetchInviteCode(clubId: string, role: ClubStuffRole): Promise<string> {
  const call = peltraClient().callGetInviteCode({ role }, { clubId });
  // The wrapped call gives a state instead of throwing, so a failure shows up here as missing data
  // and becomes an empty code.
  const { data } = await awaitViewStateWithToast(wrapAsViewState(call));
  return data?.inviteCode ?? '';
}

/**
 * Limits how long the picture can hold up the card: after 3 seconds the invitation goes on without
 * it.
 */
const drawingTimeoutMs = 3000;

/** Drawn by the backend. Undefined after an error or a timeout: the card then has the default picture. */
async function fetchManagerPicture(club: ClubArgs): Promise<Blob | undefined> {
  const { clubID: clubId, clubName: nickname, clubLogo: avatar } = club;
  const request = {
    type: ScreenshotType.CUSTOM_PATH,
    path: 'share-invite-admin',
    data: { nickname, avatar },
  };
  const call = peltraClient().callGetScreenShot(request, { clubId, timeoutMs: drawingTimeoutMs });
  // Wrapped without a toast, unlike the invite code, because the invitation still works when this
  // fails.
  const { data } = await wrapAsViewState(call);
  // Covers missing data and a picture of 0 bytes alike. An empty Blob would count as a thumbnail
  // in `sendCard` and keep the default picture from being drawn.
  if (!data?.pic.length) return undefined;
  return new Blob([data.pic as Uint8Array<ArrayBuffer>], { type: 'image/jpeg' });
}

interface InvitationCard {
  title: string;
  path: string;
  thumbnail?: Blob | undefined;
}

async function sendCard(clubId: string, card: InvitationCard, failure: string): Promise<boolean> {
  // A failed drawing is ignored too: the card is then sent with no thumbnail rather than not at
  // all.
  const thumbnail = card.thumbnail ?? (await drawInvitation().catch(() => undefined));
  // `thumbnail` follows the spread so that it replaces the card's own value, which may be
  // undefined.
  const response = await askWeChat({ type: 'shareMiniProgram', ...card, thumbnail });
  // No toast: either WeChat is missing, which was already said, or the user has cancelled.
  if (!response || response.errorCode === weChatCancelled) return false;
  if (response.errorCode !== 0) {
    showTextToast(failure);
    return false;
  }
  // Reached only with error code 0, so a cancelled or failed share announces no change.
  tellChange('club', clubId);
  return true;
}

/** WeChat accepts no SVG, so convert it to JPEG. */
async function drawInvitation(): Promise<Blob> {
  const drawing = new Image();
  drawing.src = invitationUrl;
  // Waits until the image is loaded and can be drawn. It rejects if that fails, which `sendCard`
  // catches.
  await drawing.decode();
  return drawJpeg(drawing, { width: 500, height: 400 });
}
