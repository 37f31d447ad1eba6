/*
 * Checks which label and action the join button gets for each membership state in a table of
 * cases.
 */
import { expect, it } from 'vitest';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { computeClubJoinButtonState } from './clubJoinButtonState';

const { UNSPECIFIED, APPLYING, JOINED, REJECTED, QUIT, KICKED } = ClubMemberState;

// The columns are the state, whether an application is needed, the label and the action.
// UNSPECIFIED and APPLYING appear with both values of the flag: it changes the action of the
// first, but not of the second.
it.each([
  [UNSPECIFIED, false, '加入', 'join'],
  [UNSPECIFIED, true, '加入', 'apply'],
  [REJECTED, true, '加入', 'apply'],
  [QUIT, false, '加入', 'join'],
  [KICKED, true, '加入', 'apply'],
  [APPLYING, true, '审核中', 'wait'],
  // The club no longer needs applications, but this one is still open.
  [APPLYING, false, '审核中', 'wait'],
  [JOINED, true, '已加入', 'quit'],
])('in state %i, with needsApplication %s, the button shows %s', (state, needs, label, action) => {
  expect(computeClubJoinButtonState(state, needs)).toEqual({ label, action });
});
