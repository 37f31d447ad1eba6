/*
 * Offers a manage button if the club is among the user's managed clubs, and otherwise a join
 * button. The list of managed clubs is observed, so a refresh that adds or removes the club swaps
 * the buttons. The manage button can carry a tip, whose dismissal is kept under one key for all
 * clubs.
 */
import { useEffect, useState } from 'react';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import type { GetClubInfoResponse } from '#/proto/gen/peltra/club_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { PillButton } from '#/widgets/controls/PillButton';
import { useValue } from '#/widgets/viewModel/hooks';
import { ClubJoinButton } from '../joining/ClubJoinButton';
import { openClubManagePage } from '../routes';
import { actForClub } from './actForClub';
import styles from './manageButton.module.css';

interface ManageOrJoinButtonProps {
  club: GetClubInfoResponse;
  /** Shows a tip at the button, once. */
  hasTip?: boolean;
  onChange: () => unknown;
}

/** A manage button for the staff, a join button for others. Hidden until the user's role is known. */
export function ManageOrJoinButton({ club, hasTip = false, onChange }: ManageOrJoinButtonProps) {
  const userState = getService(UserStateService);
  const isManaging = useValue(userState.managedClubs).some(({ clubId }) => clubId === club.clubId);
  // Starts as true for a club that is already in the list, so the join button isn't hidden if that
  // role is lost later.
  const [isKnown, setIsKnown] = useState(isManaging);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each load of the club asks for the role again
  useEffect(() => {
    // Never goes back to false, so a later load of the club doesn't hide a join button that is
    // already shown.
    void userState.refreshStaffClubs().then(() => setIsKnown(true));
  }, [userState, club]);
  if (isManaging) return <ManageButton clubId={club.clubId} hasTip={hasTip} />;
  // Loads the membership meanwhile.
  return <ClubJoinButton club={club} isHidden={!isKnown} onChange={onChange} />;
}

const tipKey = '_KeyHasShowClubManageTip';

function ManageButton({ clubId, hasTip }: { clubId: string; hasTip: boolean }) {
  const [isTipShown, setIsTipShown] = useState(false);
  useEffect(() => {
    if (!hasTip) return;
    // The tip waits for the stored flag, so it doesn't flash up for a user who has already
    // dismissed it.
    void userKeyValueCache.readKeyValueBool(tipKey).then((isRead) => setIsTipShown(!isRead));
  }, [hasTip]);

  function endTip() {
    setIsTipShown(false);
    void userKeyValueCache.putKeyValue(tipKey, true);
  }

  function manage() {
    // Runs before the club is switched, so the tip counts as read even if the switch fails.
    endTip();
    return actForClub(clubId, openClubManagePage);
  }

  return (
    <div className={styles.frame}>
      <PillButton size="small" tone="dark" onClick={manage}>
        管理
      </PillButton>
      {isTipShown && (
        <button type="button" className={styles.tip} onClick={endTip}>
          成员、资料和联系方式，都在这里管理
        </button>
      )}
    </div>
  );
}
