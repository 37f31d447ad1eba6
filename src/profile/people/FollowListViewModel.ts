/*
 * Loads the people whom a person follows, or their followers, and keeps the list current after a
 * change. A change goes through `refreshPeople`, which reloads the whole list if someone may have
 * joined it and otherwise fetches just the changed rows again.
 */
import { peltraClient } from '#/data/clients';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import type { FollowPageRouteArgs } from '../routes';

export class FollowListViewModel extends CursorPagedViewModel<UserBaseProfile> {
  constructor(private readonly args: FollowPageRouteArgs) {
    super();
  }

  get isOwn(): boolean {
    // False while no profile is stored, since `undefined` equals no user id.
    return this.args.userId === getService(UserProfileStore).getCurrentUserProfile()?.id;
  }

  /** Refreshes only the changed people if possible, so that a long list keeps its position. */
  readonly refreshPeople = (changedIds: readonly string[]): Promise<void> =>
    this.mayHaveNewPeople(changedIds)
      ? this.refresh()
      : this.replaceItems(
          ({ id }) => changedIds.includes(id),
          ({ id }) => this.fetchPerson(id),
        );

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<UserBaseProfile>> {
    const { userId, type } = this.args;
    const request = { pagination: { cursor, limit }, userId };
    const { profiles, nextCursor } = await (type === 'following'
      ? peltraClient().callListFollowing(request)
      : peltraClient().callListFans(request));
    return { items: profiles, nextCursor };
  }

  /** A follow changes the lists of both people. */
  private mayHaveNewPeople(changedIds: readonly string[]): boolean {
    const { userId, type } = this.args;
    // Without the owner of the list among the ids, it is enough to update rows that are already
    // shown.
    if (!changedIds.includes(userId)) return false;
    // In another person's list, the user may be the one who has come or gone.
    if (!this.isOwn) return true;
    // If the own following list shows a and b, the ids [me, c] need a refresh because c is new,
    // while [me, b] only update the row of b. Own followers don't change when the user follows
    // someone.
    const shown = this.viewState.data?.items ?? [];
    return (
      type === 'following' &&
      changedIds.some((id) => id !== userId && !shown.some((person) => person.id === id))
    );
  }

  private async fetchPerson(id: string): Promise<UserBaseProfile | undefined> {
    const { base, following } = await peltraClient().callGetProfileV2({ id });
    // In the own following list, a person who is no longer followed has no place, so the result is
    // `undefined` instead of a profile.
    const isGone = this.isOwn && this.args.type === 'following' && !following;
    return isGone ? undefined : base;
  }
}
