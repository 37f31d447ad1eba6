/*
 * Turns the state of an application into a title and a text. For a pending or rejected application
 * the text carries the reason, or a fixed phrase if the reason is empty.
 */
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';

interface Application {
  state: ClubMemberState;
  applyReason: string;
  rejectReason: string;
}

/** What the club reads of an application, and of its answer. */
export function describeApplication({ state, applyReason, rejectReason }: Application): {
  title: string;
  text: string;
} {
  switch (state) {
    case ClubMemberState.JOINED:
      return { title: '加入成功', text: '记得和他一起玩' };
    case ClubMemberState.REJECTED:
      return { title: '加入失败', text: `拒绝理由：${rejectReason || '没有填写理由呢~'}` };
    case ClubMemberState.APPLYING:
      return { title: '申请加入', text: `理由：${applyReason || '对方没有填写理由呢～'}` };
    default:
      // States other than the three above keep the neutral title and drop the reason.
      return { title: '申请加入', text: '' };
  }
}
