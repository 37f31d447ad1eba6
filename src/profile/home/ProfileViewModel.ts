import { newSuccessViewState } from '#/data/viewState';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import {
  fetchOwnProfile,
  fetchProfile,
  isOwnProfileKept,
  readOwnProfile,
} from '../profileRepository';
import { CampaignsPlayed, Workouts } from './feeds';
import { awaitFacts, refreshFacts } from './profileFacts';

export type FeedName = 'campaigns' | 'workouts';

/** The profile of a person. The own profile is cached: it shows at once, and without a network. */
export class ProfileViewModel extends PagedListViewModel<GetProfileV2Response> {
  readonly isOwn: boolean;
  readonly feeds: { campaigns: CampaignsPlayed; workouts: Workouts };
  shownFeed: FeedName = 'campaigns';
  /** True while an older profile is shown because the last load has failed. */
  isOutdated = false;

  constructor(readonly userId: string) {
    super();
    this.isOwn = userId === getService(UserProfileStore).getCurrentUserProfile()?.id;
    this.feeds = {
      campaigns: this.track(new CampaignsPlayed(userId)),
      workouts: this.track(new Workouts(userId, this.isOwn)),
    };
    if (this.isOwn && isOwnProfileKept()) this.viewState = newSuccessViewState(readOwnProfile());
  }

  override onStart(): void {
    void this.refreshAll();
  }

  readonly refreshAll = async (): Promise<void> => {
    await Promise.all([this.refreshHead(), this.feeds[this.shownFeed].refresh()]);
  };

  /** Refreshes everything but the feed, which keeps its scroll position. */
  readonly refreshHead = (): Promise<void> => {
    refreshFacts(this.userId);
    // Somebody may have made the user a manager.
    if (this.isOwn) void getService(UserStateService).refreshStaffClubs();
    return this.refresh();
  };

  /** A feed keeps its items while the other one is shown, and is refreshed when it is selected again. */
  readonly selectFeed = (feed: FeedName): void => {
    if (feed === this.shownFeed) return;
    this.shownFeed = feed;
    this.notify();
    void this.feeds[feed].refresh();
  };

  readonly editTags = async (): Promise<void> => {
    const { openTagEditor } = await import('../editing/tags/tagEditorSheet');
    await openTagEditor(this.viewState.data?.tags ?? []);
    await this.refresh();
  };

  protected async load(): Promise<GetProfileV2Response> {
    const profile = await (this.isOwn ? fetchOwnProfile() : fetchProfile(this.userId));
    if (!this.viewState.data && profile.base) await awaitFacts(profile.base);
    return profile;
  }

  override setViewStateSuccess(profile: GetProfileV2Response): void {
    this.isOutdated = false;
    super.setViewStateSuccess(profile);
  }

  /** Shows the cached profile without an error message, since the feed below shows one. */
  protected override handleLoadError(error: unknown): void {
    const older = this.viewState.data ?? (this.isOwn && readOwnProfile());
    if (older) this.setViewStateSuccess(older);
    else this.setViewStateFailed(error);
    // Last, since a success resets it.
    this.isOutdated = Boolean(older);
  }
}
