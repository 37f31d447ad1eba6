import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ScreenshotType } from '#/proto/gen/peltra/upload_pb';
import { ApiError } from '../call.ts';
import { drawProfileCard } from '../pictures/profileCard.ts';
import { drawTicketCard } from '../pictures/ticketCard.ts';
import { implement } from '../rpc.ts';

export const screenShotMethods = implement(PeltraService, {
  getScreenShot({ type, data: { avatar = '', nickname = '', props } }) {
    const [, faceSeed = nickname] = /\/pictures\/face\/([\w-]+)\./.exec(avatar) ?? [];
    if (type === ScreenshotType.SHARE_TICKET) return drawTicketCard(faceSeed);
    if (type === ScreenshotType.PROFILE) {
      return drawProfileCard(faceSeed, nickname, readLines(props));
    }
    throw new ApiError(501, 'NOT_DRAWN', '沙盒还不会画这种图片');
  },
});

function readLines(json = '[]'): string[] {
  try {
    const lines: unknown = JSON.parse(json);
    if (Array.isArray(lines)) return lines.map(String);
  } catch {
    // Refused below.
  }
  throw new ApiError(400, 'BAD_PROPS', '图片上的文字无效');
}
