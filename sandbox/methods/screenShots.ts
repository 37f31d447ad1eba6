/*
 * Draws the pictures that the app asks for: a ticket card, a profile card or an invitation to
 * become an admin, chosen by type and, for custom pictures, by path. A request that fits none of
 * them ends in a 501 error.
 */
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ScreenshotType } from '#/proto/gen/peltra/upload_pb';
import { ApiError } from '../call.ts';
import { drawFace } from '../pictures/face.ts';
import { drawProfileCard } from '../pictures/profileCard.ts';
import { drawClubLogo } from '../pictures/symbols.ts';
import { drawTicketCard } from '../pictures/ticketCard.ts';
import { implement } from '../rpc.ts';

export const screenShotMethods = implement(PeltraService, {
  getScreenShot({ type, path, data: { avatar = '', nickname = '', props } }) {
    // An avatar such as /pictures/club/abc.svg gives the kind club and the seed abc. An avatar
    // that doesn't match gives neither, so a face is drawn with the nickname as its seed.
    const [, kind, seed = nickname] = /\/pictures\/(face|club)\/([\w-]+)\./.exec(avatar) ?? [];
    if (type === ScreenshotType.SHARE_TICKET) return drawTicketCard(seed);
    const portrait = kind === 'club' ? drawClubLogo(seed) : drawFace(seed);
    if (type === ScreenshotType.PROFILE) {
      return drawProfileCard(portrait, nickname, readLines(props));
    }
    if (type === ScreenshotType.CUSTOM_PATH && path === 'share-invite-admin') {
      return drawProfileCard(portrait, nickname, ['邀请你成为俱乐部管理员']);
    }
    throw new ApiError(501, 'NOT_DRAWN', '沙盒还不会画这种图片');
  },
});

/**
 * Missing props give an empty list. Broken JSON and valid JSON that isn't an array both reach the
 * throw at the end.
 */
function readLines(json = '[]'): string[] {
  try {
    const lines: unknown = JSON.parse(json);
    if (Array.isArray(lines)) return lines.map(String);
  } catch {
    // Handled by the throw below.
  }
  throw new ApiError(400, 'BAD_PROPS', '图片上的文字无效');
}
