import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';

interface Application {
  state: ClubMemberState;
  rejectReason: string;
}

/** The title of an application, for both sides. */
export function nameOutcome({ state }: Pick<Application, 'state'>): string {
  switch (state) {
    case ClubMemberState.JOINED:
      return '加入成功';
    case ClubMemberState.REJECTED:
      return '加入失败';
    default:
      return '申请加入';
  }
}

const describeRefusal = (rejectReason: string) => `拒绝理由：${rejectReason || '没有填写理由呢~'}`;

/** The text for the applicant; empty until the club has answered. */
export function describeForApplicant({ state, rejectReason }: Application): string {
  switch (state) {
    case ClubMemberState.JOINED:
      return '主理人已通过加入申请，去俱乐部和大家一起玩吧～';
    case ClubMemberState.REJECTED:
      return describeRefusal(rejectReason);
    default:
      return '';
  }
}

/** The text for the club's staff. */
export function describeForClub({
  state,
  applyReason,
  rejectReason,
}: Application & { applyReason: string }): string {
  switch (state) {
    case ClubMemberState.APPLYING:
      return `理由：${applyReason || '对方没有填写理由呢～'}`;
    case ClubMemberState.JOINED:
      return '记得和他一起玩';
    case ClubMemberState.REJECTED:
      return describeRefusal(rejectReason);
    default:
      return '';
  }
}
