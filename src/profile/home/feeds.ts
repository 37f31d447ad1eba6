import { peltraClient, togetherClient } from '#/data/clients';
import { CampaignListViewModel } from '#/post/shared/CampaignListViewModel';
import { type CampaignItem, listCampaignItems } from '#/post/shared/campaignItem';
import type { Activity } from '#/proto/gen/together_pb';
import { listUnsentWorkouts, sendWorkout } from '#/together/recording/shared/unsentWorkouts';
import {
  CursorPagedViewModel,
  type FetchedPage,
  type PagedItems,
} from '#/widgets/viewModel/CursorPagedViewModel';

/** The campaigns in which a person has taken part. */
export class CampaignsPlayed extends CampaignListViewModel {
  constructor(private readonly userId: string) {
    super();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<CampaignItem>> {
    const request = { id: this.userId, pagination: { cursor, limit } };
    const { items, nextCursor } = await peltraClient().callListCampaignsByParticipantId(request);
    const shown = cursor ? (this.viewState.data?.items ?? []) : [];
    return { items: dropKnown(listCampaignItems(items), shown), nextCursor };
  }
}

/** Removes duplicates: the backend lists a campaign once for each ticket. */
function dropKnown(items: readonly CampaignItem[], shown: readonly CampaignItem[]): CampaignItem[] {
  const known = new Set(shown.map(({ campaign }) => campaign.id));
  return items.filter(({ campaign: { id } }) => !known.has(id) && known.add(id));
}

export interface WorkoutRecord {
  workout: Activity;
  /** The workout is stored on this phone only. */
  isUnsent: boolean;
}

/** The cursor of the first page, if that couldn't be loaded. */
const firstPage = 'first';

/** The recorded workouts of a person. The own list begins with the unsent ones. */
export class Workouts extends CursorPagedViewModel<WorkoutRecord> {
  constructor(
    readonly userId: string,
    private readonly isOwn: boolean,
  ) {
    super();
  }

  /** After a success, the refreshed list has the workout from the backend. */
  readonly send = async (id: string): Promise<void> => {
    await sendWorkout(this.userId, id);
    await this.refresh();
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<WorkoutRecord>> {
    const pagination = { cursor: cursor === firstPage ? '' : cursor, limit };
    const request = { userId: this.userId, pagination };
    const { items, nextCursor } = await togetherClient().callListActivitiesByUser(request);
    const workouts = items.flatMap(({ activity }) => activity ?? []);
    return { items: workouts.map((workout) => ({ workout, isUnsent: false })), nextCursor };
  }

  protected override async load(): Promise<PagedItems<WorkoutRecord>> {
    const workouts = this.isOwn ? await listUnsentWorkouts(this.userId) : [];
    const unsent = workouts.map((workout) => ({ workout, isUnsent: true }));
    try {
      const page = await super.load();
      return { ...page, items: [...unsent, ...page.items] };
    } catch (error) {
      // Unsent workouts are shown without a network, too.
      if (unsent.length > 0) this.showWithoutNetwork(unsent);
      throw error;
    }
  }

  private showWithoutNetwork(unsent: WorkoutRecord[]): void {
    const shown = this.viewState.data ?? { nextCursor: firstPage, items: [] };
    const items = [...unsent, ...shown.items.filter(({ isUnsent }) => !isUnsent)];
    this.setViewStateSuccess({ ...shown, items, loadFailed: true, loadingMore: false });
  }
}
