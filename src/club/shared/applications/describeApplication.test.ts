/*
 * Checks the title and both descriptions of an application from one table, so a row shows side by
 * side what the applicant and the club read.
 */
import { expect, it } from 'vitest';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { describeForApplicant, describeForClub, nameOutcome } from './describeApplication';

const { APPLYING, JOINED, REJECTED, QUIT } = ClubMemberState;

// Each row holds the state, the reason to apply, the reason to reject, the title, the applicant's
// text and the club's text. The `QUIT` row covers the default branches: a neutral title and two
// empty texts.
it.each([
  [APPLYING, '想爬山', '', '申请加入', '', '理由：想爬山'],
  [APPLYING, '', '', '申请加入', '', '理由：对方没有填写理由呢～'],
  [
    JOINED,
    '想爬山',
    '',
    '加入成功',
    '主理人已通过加入申请，去俱乐部和大家一起玩吧～',
    '记得和他一起玩',
  ],
  [REJECTED, '想爬山', '名额满了', '加入失败', '拒绝理由：名额满了', '拒绝理由：名额满了'],
  [REJECTED, '', '', '加入失败', '拒绝理由：没有填写理由呢~', '拒绝理由：没有填写理由呢~'],
  [QUIT, '想爬山', '', '申请加入', '', ''],
])(
  'describes an application in state %i ("%s", "%s") for both sides',
  (state, applyReason, rejectReason, outcome, forApplicant, forClub) => {
    const application = { state, applyReason, rejectReason };
    expect(nameOutcome(application)).toBe(outcome);
    expect(describeForApplicant(application)).toBe(forApplicant);
    expect(describeForClub(application)).toBe(forClub);
  },
);
