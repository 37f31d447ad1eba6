/*
 * Keeps the club's information for the page and a stored copy for the next visit. On start,
 * reading the copy and loading from the backend run side by side, and whichever order they finish
 * in, loaded data isn't replaced by the copy. A failed load keeps the data on screen and marks it
 * as outdated. isOwnClub is the shared test for whether the viewer is the founder.
 */
import { peltraClient } from '#/data/clients';
import { storedMessage } from '#/data/storedMessage';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { newSuccessViewState } from '#/data/viewState';
import { type GetClubInfoResponse, GetClubInfoResponseSchema } from '#/proto/gen/peltra/club_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

/** The public information about a club. Shows the stored version first and then loads the current one. */
export class ClubInfoModel extends PagedListViewModel<GetClubInfoResponse> {
  /** True when the last refresh has failed. */
  isOutdated = false;
  private readonly store;

  constructor(private readonly clubId: string) {
    super();
    // The id is part of the key, so each club has its own copy.
    const key = `club_info_of:${clubId}`;
    this.store = storedMessage(GetClubInfoResponseSchema, userKeyValueCache.box, key);
  }

  override onStart(): void {
    void this.showKnownInfo();
    void this.refresh();
  }

  /**
   * A successful load also clears the mark left by an earlier failure, so the notice about old
   * data goes away.
   */
  override setViewStateSuccess(info: GetClubInfoResponse): void {
    this.isOutdated = false;
    super.setViewStateSuccess(info);
  }

  protected async load(): Promise<GetClubInfoResponse> {
    const info = await peltraClient().callGetClubInfo({ clubId: this.clubId });
    // Storing isn't awaited, and its failure is just logged: the loaded club is shown even if it
    // can't be kept.
    this.store
      .writer(newSuccessViewState(info))
      .catch((error) => console.debug('club not kept', error));
    return info;
  }

  protected override handleLoadError(error: unknown): void {
    this.isOutdated = true;
    // With data on screen the view state stays as it is, so listeners must be told separately that
    // isOutdated has changed. Without data the failure itself becomes the state.
    if (this.viewState.data) this.notify();
    else this.setViewStateFailed(error);
  }

  private async showKnownInfo(): Promise<void> {
    // An unreadable copy counts as no copy, and the running load decides what is shown.
    const known = await this.store.reader().catch(() => undefined);
    // The load may finish first, and its newer data must win. If it has failed first without data,
    // the copy still replaces the error, and isOutdated is already true by then.
    if (!known?.data || this.viewState.data) return;
    this.viewState = known;
    this.notify();
  }
}

/** A club has the same id as the account of its founder. */
export function isOwnClub({ profile }: GetClubInfoResponse): boolean {
  const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
  // Without the first test, a viewer with no profile and a club with no profile would compare
  // undefined with undefined and count as owner.
  return ownId !== undefined && ownId === profile?.id;
}
