import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';

export interface ClubJoinButtonState {
  label: string;
  action: 'join' | 'apply' | 'wait' | 'quit';
}

/** Users who were rejected, have left or were removed can join again. */
export function computeClubJoinButtonState(
  state: ClubMemberState,
  needsApplication: boolean,
): ClubJoinButtonState {
  if (state === ClubMemberState.JOINED) return { label: '已加入', action: 'quit' };
  if (state === ClubMemberState.APPLYING) return { label: '审核中', action: 'wait' };
  return { label: '加入', action: needsApplication ? 'apply' : 'join' };
}
