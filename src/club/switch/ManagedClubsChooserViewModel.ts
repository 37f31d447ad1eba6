/*
 * Holds the list behind a club chooser as a view state and switches the current club. Lists arrive
 * both from the store's subscription and from a refresh; `showClubs` sorts either one and notifies
 * the views.
 */
import {
  mapViewStateData,
  newLoadingViewState,
  newSuccessViewState,
  type ViewState,
} from '#/data/viewState';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { hideLoadingToast, showLoadingToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

/** The clubs that the user works for. */
export class ManagedClubsChooserViewModel extends BaseViewModel {
  clubs: ViewState<StuffClub[]> = newLoadingViewState();
  private readonly userState = getService(UserStateService);

  override onStart(): void {
    const { managedClubs } = this.userState;
    // The first list may come from the store. The current one follows.
    const follow = () => this.showClubs(newSuccessViewState(managedClubs.getValue()));
    this.track(managedClubs.subscribe(follow));
    this.load();
  }

  readonly retry = (): Promise<void> => {
    this.clubs = newLoadingViewState();
    this.notify();
    return this.load();
  };

  /** Shows a toast on failure. */
  async switchManagedClub(clubId: string): Promise<ViewState<StuffClub>> {
    showLoadingToast({ message: '切换中' });
    try {
      // Without `await` here, `finally` would hide the loading toast as soon as the switch has
      // begun.
      return await awaitViewStateWithToast(this.userState.switchCurrentClub(clubId));
    } finally {
      hideLoadingToast();
    }
  }

  private async load(): Promise<void> {
    const clubs = await this.userState.refreshStaffClubs();
    // A failed refresh must not replace clubs that are already shown, such as those from the
    // store. With nothing to show, the failure itself is shown.
    if (clubs.state !== 'failed' || !this.clubs.data?.length) this.showClubs(clubs);
  }

  private showClubs(clubs: ViewState<readonly StuffClub[]>): void {
    const { currentClubId } = this.userState;
    this.clubs = mapViewStateData((data = []) => sortClubs(data, currentClubId), clubs);
    this.notify();
  }
}

/** The current club comes first, then the clubs that the user owns. */
function sortClubs(clubs: readonly StuffClub[], currentId: string): StuffClub[] {
  const rankOf = ({ clubId, role }: StuffClub) => {
    // Comes before the role check, so that a current club with the role `BOSS` gets rank 0, not 1.
    if (clubId === currentId) return 0;
    return role === ClubStuffRole.BOSS ? 1 : 2;
  };
  // Sorts a copy, since `sort` changes its array and this one belongs to the caller. Clubs of
  // equal rank keep their order: ranks 2, 1, 2, 0 become 0, 1, 2, 2.
  return [...clubs].sort((first, second) => rankOf(first) - rankOf(second));
}
