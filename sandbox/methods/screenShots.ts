import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ScreenshotType } from '#/proto/gen/peltra/upload_pb';
import { ApiError } from '../call.ts';
import { drawTicketCard } from '../pictures/ticketCard.ts';
import { implement } from '../rpc.ts';

export const screenShotMethods = implement(PeltraService, {
  getScreenShot({ type, data }) {
    if (type !== ScreenshotType.SHARE_TICKET) {
      throw new ApiError(501, 'NOT_DRAWN', '沙盒还不会画这种图片');
    }
    const [, faceSeed = ''] = /\/pictures\/face\/([\w-]+)\./.exec(data.avatar ?? '') ?? [];
    return drawTicketCard(faceSeed || (data.nickname ?? ''));
  },
});
