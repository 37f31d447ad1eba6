/*
 * Lists the user's clubs and switches to the one that is chosen. The view model supplies the list
 * and performs the switch, while the caller decides in onChosen what follows. Loading, failure and
 * an empty list are handled by ViewStateView, so the cards are drawn only from loaded clubs.
 */
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import { ManagedClubCard, ManagedClubSkeleton } from './ManagedClubCard';
import { ManagedClubsChooserViewModel } from './ManagedClubsChooserViewModel';
import styles from './managedClubs.module.css';
import { NoManagedClubView } from './NoManagedClubView';

interface ManagedClubChooserProps {
  /** The whole card can be tapped, also the one of the current club. */
  pickMode?: boolean;
  /** Called when the chosen club has become the current one. */
  onChosen: (club: StuffClub) => void;
}

export function ManagedClubChooser({ pickMode = false, onChosen }: ManagedClubChooserProps) {
  const model = usePageViewModel(() => new ManagedClubsChooserViewModel());
  // The clubs may have changed on a page opened from here, such as a club's home page.
  useRefreshOnReturn(() => getService(UserStateService).refreshStaffClubs());

  async function choose({ clubId }: StuffClub) {
    // Just the id goes in: the club passed on to onChosen comes from the result, not from the
    // tapped card.
    const chosen = await model.switchManagedClub(clubId);
    // Any other state leaves onChosen uncalled, so the switch page neither reports success nor
    // starts to close.
    if (chosen.state === 'success') onChosen(chosen.data);
  }

  return (
    <div className={styles.chooser}>
      <ViewStateView
        viewState={model.clubs}
        onRetry={model.retry}
        loading={
          <Skeleton className={styles.cards} count={3}>
            <ManagedClubSkeleton />
          </Skeleton>
        }
        empty={<NoManagedClubView />}
      >
        {(clubs) => (
          <ul className={styles.cards}>
            {clubs.map((club) => (
              <ManagedClubCard
                key={club.clubId}
                club={club}
                pickMode={pickMode}
                onChoose={() => choose(club)}
              />
            ))}
          </ul>
        )}
      </ViewStateView>
    </div>
  );
}
