import { useEffect } from 'react';
import { rememberPlace } from '#/navigation/place';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { PillButton } from '#/widgets/controls/PillButton';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { openApplyToJoin } from '../routes';
import { ClubJoinModel } from './ClubJoinModel';
import { type ClubJoinButtonState, computeClubJoinButtonState } from './clubJoinButtonState';
import { type JoinableClub, joinClub, quitClub } from './membership';

interface ClubJoinButtonProps {
  club: JoinableClub;
  isHidden?: boolean;
  /** Runs after every attempt. Refresh what the page shows of the club, such as the number of members. */
  onChange?: () => unknown;
}

/** For the dark cover of a club. Hidden until the membership is known. */
export function ClubJoinButton({ club, isHidden = false, onChange }: ClubJoinButtonProps) {
  const model = usePageViewModel(() => new ClubJoinModel(club.clubId));
  useRefreshAfterChange('club', model.refresh);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each load of the club loads the membership again
  useEffect(() => void model.runPageLoad(), [club, model]);
  const { data } = model.viewState;
  if (!data || isHidden) return null;
  const { label, action } = computeClubJoinButtonState(data.state, club.joinClubNeedVerify);
  const canJoin = action === 'join' || action === 'apply';

  async function run() {
    const isHere = rememberPlace();
    // The user may have become a manager meanwhile, who must not leave by mistake.
    if (!canJoin && (await getService(UserStateService).checkManages(club.clubId))) {
      await onChange?.();
      return;
    }
    if (!isHere()) return;
    if (action === 'wait') {
      await checkReview();
      return;
    }
    await runJoinAction(action, club);
    // Also after a failure: the answer may have been lost, or the club may have decided meanwhile.
    await Promise.all([model.refresh(), onChange?.()]);
  }

  /** The club may have answered since the last refresh. */
  async function checkReview() {
    await model.refresh();
    const { state = ClubMemberState.APPLYING } = model.viewState.data ?? {};
    if (state === ClubMemberState.APPLYING) {
      showTextToast('俱乐部正在审核中~');
      return;
    }
    tellChange('club', club.clubId);
    await onChange?.();
  }

  return (
    // A new button for the next action: the second tap of a double tap must not ask whether to leave.
    <PillButton key={action} size="small" tone={canJoin ? 'dark' : 'clear'} onClick={run}>
      {label}
    </PillButton>
  );
}

function runJoinAction(
  action: Exclude<ClubJoinButtonState['action'], 'wait'>,
  club: JoinableClub,
): unknown {
  switch (action) {
    case 'join':
      return joinClub(club);
    case 'quit':
      return quitClub(club.clubId);
    case 'apply':
      return openApplyToJoin({
        clubID: club.clubId,
        clubLogo: club.profile?.avatarUrl ?? '',
        isApplicationNeeded: true,
      });
  }
}
