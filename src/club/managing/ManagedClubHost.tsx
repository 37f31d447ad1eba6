/*
 * Passes the current club from the user state service to its children. While there is none, it
 * shows the state of the list of managed clubs instead: loading, failed with a retry, or empty.
 */
import type { ReactNode } from 'react';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { usePageViewModel, useValue } from '#/widgets/viewModel/hooks';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import { ManagedClubsChooserViewModel } from '../switch/ManagedClubsChooserViewModel';
import { NoManagedClubView } from '../switch/NoManagedClubView';

interface ManagedClubHostProps {
  loading: ReactNode;
  /**
   * A function and not plain nodes, so that the content is built only with a club at hand.
   */
  children: (club: StuffClub) => ReactNode;
}

/** Renders its children with the current club, once that is known. */
export function ManagedClubHost({ loading, children }: ManagedClubHostProps) {
  const club = useValue(getService(UserStateService).currentClub);
  // Must stay above the early return, because React needs the same hooks on each render. The
  // chooser model therefore exists even when the club is already known.
  const { clubs, retry } = usePageViewModel(() => new ManagedClubsChooserViewModel());
  if (club) return children(club);
  return (
    <ViewStateView
      viewState={clubs}
      onRetry={retry}
      loading={loading}
      empty={<NoManagedClubView />}
    >
      {() => loading}
    </ViewStateView>
  );
}
