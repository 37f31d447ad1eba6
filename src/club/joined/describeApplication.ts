import type { ListClubsOfMemberResponse_Item } from '#/proto/gen/peltra/club_member_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';

type Application = Pick<ListClubsOfMemberResponse_Item, 'state' | 'rejectReason'>;

/** What became of an application; without a message there is nothing to add yet. */
export function describeApplication({ state, rejectReason }: Application): {
  outcome: string;
  message: string;
} {
  switch (state) {
    case ClubMemberState.JOINED:
      return {
        outcome: '加入成功',
        message: '主理人已通过加入申请，去俱乐部和大家一起玩吧～',
      };
    case ClubMemberState.REJECTED:
      return { outcome: '加入失败', message: `拒绝理由：${rejectReason || '没有填写理由呢~'}` };
    default:
      return { outcome: '申请加入', message: '' };
  }
}
