import { openSwitchManagedClub } from '#/club/routes';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { useValue } from '#/widgets/viewModel/hooks';

/** For people who work for a club: the one they act for, and the way to another. */
export function CurrentClubRow({ className }: { className?: string | undefined }) {
  const { currentClub } = getService(UserStateService);
  const club = useValue(currentClub);
  if (!club) return null;
  return (
    <FormSection className={className}>
      <FormRow title="切换俱乐部" hint={club.name} onClick={openSwitchManagedClub} />
    </FormSection>
  );
}
