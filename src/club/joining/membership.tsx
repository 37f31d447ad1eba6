import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { tellChange } from '#/services/changes';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showToastWithOptions } from '#/widgets/toast/toasts';
import { ClubWelcomeCard } from './ClubWelcomeCard';

export type JoinableClub = Pick<GetClubInfoResponse, 'clubId' | 'profile' | 'joinClubNeedVerify'>;

const welcomeDuration = 2000;

/** Whether the person is a member now. */
export async function joinClub({ clubId, profile }: JoinableClub): Promise<boolean> {
  const call = wrapAsViewState(peltraClient().callUserJoinClub({ clubId }));
  const { state } = await awaitViewStateWithToast(call, ({ memberIndex }) => {
    tellChange('club', clubId);
    showToastWithOptions({
      text: '',
      content: <ClubWelcomeCard club={profile} memberIndex={memberIndex} />,
      duration: welcomeDuration,
    });
  });
  return state === 'success';
}

/** Whether the club has the application. */
export async function applyToClub(clubId: string, reason: string): Promise<boolean> {
  const call = wrapAsViewState(peltraClient().callUserJoinClub({ clubId, reason }));
  const { state } = await awaitViewStateWithToast(call, () => tellChange('club', clubId));
  return state === 'success';
}

/** Asks first. Whether the person has left. */
export async function quitClub(clubId: string): Promise<boolean> {
  const answer = await showConfirmDialog('你真的要和TA散了吗', { message: '主理人会伤心的T.T' });
  if (answer !== 'right') return false;
  const call = wrapAsViewState(peltraClient().callUserQuitClub({ clubId }));
  const { state } = await awaitViewStateWithToast(call, () => tellChange('club', clubId));
  return state === 'success';
}
