import { peltraClient, togetherClient } from '#/data/clients';
import { CampaignListViewModel } from '#/post/shared/CampaignListViewModel';
import { type CampaignItem, listCampaignItems } from '#/post/shared/campaignItem';
import type { Activity } from '#/proto/gen/together_pb';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';

/** What somebody took part in. */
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

/** Whoever went with several tickets is listed with each of them. */
function dropKnown(items: readonly CampaignItem[], shown: readonly CampaignItem[]): CampaignItem[] {
  const known = new Set(shown.map(({ campaign }) => campaign.id));
  return items.filter(({ campaign: { id } }) => !known.has(id) && known.add(id));
}

export class Workouts extends CursorPagedViewModel<Activity> {
  constructor(private readonly userId: string) {
    super();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<Activity>> {
    const request = { userId: this.userId, pagination: { cursor, limit } };
    const { items, nextCursor } = await togetherClient().callListActivitiesByUser(request);
    return { items: items.flatMap(({ activity }) => activity ?? []), nextCursor };
  }
}
