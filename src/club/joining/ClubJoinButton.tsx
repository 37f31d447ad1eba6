import { PillButton } from '#/widgets/controls/PillButton';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { openApplyToJoin } from '../routes';
import { ClubJoinModel } from './ClubJoinModel';
import { type ClubJoinButtonState, computeClubJoinButtonState } from './clubJoinButtonState';
import { type JoinableClub, joinClub, quitClub } from './membership';

interface ClubJoinButtonProps {
  club: JoinableClub;
  /** The person has just joined or left; what else the page shows of the club has changed too. */
  onChange?: () => unknown;
}

/** For the dark cover of a club. Nothing until it is known how the person stands with the club. */
export function ClubJoinButton({ club, onChange }: ClubJoinButtonProps) {
  const { viewState, refresh } = usePageViewModel(() => new ClubJoinModel(club.clubId));
  useRefreshAfterChange('club', refresh);
  if (!viewState.data) return null;
  const { label, action } = computeClubJoinButtonState(
    viewState.data.state,
    club.joinClubNeedVerify,
  );

  async function run() {
    const hasChanged = await runJoinAction(action, club);
    // Also without a change of the person's own: the club may have answered meanwhile.
    await refresh();
    if (hasChanged) onChange?.();
  }

  const canJoin = action === 'join' || action === 'apply';
  return (
    <PillButton size="small" tone={canJoin ? 'dark' : 'clear'} onClick={run}>
      {label}
    </PillButton>
  );
}

/** Whether the person has joined or left. */
async function runJoinAction(
  action: ClubJoinButtonState['action'],
  club: JoinableClub,
): Promise<boolean> {
  switch (action) {
    case 'join':
      return joinClub(club);
    case 'quit':
      return quitClub(club.clubId);
    case 'wait':
      showTextToast('俱乐部正在审核中~');
      return false;
    case 'apply':
      await openApplyToJoin({
        clubID: club.clubId,
        clubLogo: club.profile?.avatarUrl ?? '',
        isApplicationNeeded: true,
      });
      return false;
  }
}
