import { openSwitchManagedClub } from '#/club/routes';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { useValue } from '#/widgets/viewModel/hooks';
import { SettingsMenuRow } from './settings/SettingsMenuRow';

/** For people who work for a club: the one they act for, and the way to another. */
export function CurrentClubRow({ className }: { className?: string | undefined }) {
  const { currentClub } = getService(UserStateService);
  const club = useValue(currentClub);
  if (!club) return null;
  return (
    <div className={className}>
      <SettingsMenuRow title="切换俱乐部" detail={club.name} onClick={openSwitchManagedClub} />
    </div>
  );
}
