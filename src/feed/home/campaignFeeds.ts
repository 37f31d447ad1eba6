import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { toWgs84Message } from '#/platform/location/datum';
import { locationProvider } from '#/platform/location/locationProvider';
import { CampaignListViewModel } from '#/post/shared/CampaignListViewModel';
import { type CampaignItem, listCampaignItems } from '#/post/shared/campaignItem';
import { readTime } from '#/widgets/format/dateTime';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { curatedPosts, curatedPostsKey } from './curatedPosts';
import { type FeedCard, fillSlots, isMixedTag } from './feedSlots';
import { type DateRange, isWithin } from './filters/dateRange';

/** What comes later than this after the campaigns would push them away under the finger. */
const slotPatienceMs = 1000;

const readPosition = () => toWgs84Message(locationProvider.currentLocation);

export interface FeedFilter {
  tagId: number;
  dateRange: DateRange | undefined;
}

export interface CampaignFeedArgs {
  cityCode: string;
  /** The person is in this city. */
  isHomeCity: boolean;
  tabTagId: number;
  filter: FeedFilter;
}

/** What is going on in a city, for one of its tabs. */
export class CampaignFeedViewModel extends CampaignListViewModel<FeedCard> {
  private filter: FeedFilter;

  constructor(private readonly args: CampaignFeedArgs) {
    super();
    this.filter = args.filter;
  }

  /** One that was made ahead of its list is there already, or on its way. */
  override onStart(): void {
    if (this.viewState.state === 'init') super.onStart();
  }

  /** Another filter empties the list at once: what it shows always belongs to the filter. */
  applyFilter(filter: FeedFilter): void {
    const { tagId, dateRange } = this.filter;
    if (filter.tagId === tagId && filter.dateRange === dateRange) return;
    this.filter = filter;
    void this.reloadViewState();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<FeedCard>> {
    const { tagId, dateRange: { start, end } = {} } = this.filter;
    const { cityCode, tabTagId, isHomeCity } = this.args;
    const shown = this.viewState.data?.items ?? [];
    const curated = curatedPosts.get(curatedPostsKey(cityCode, tabTagId));
    const joinedClubs = cursor ? undefined : this.loadJoinedClubs(shown);

    const { userItems, nextCursor } = await peltraClient().callListRecommendedUsers({
      pagination: { cursor, limit },
      userLocationWgs84: readPosition(),
      choice: { case: 'postTagId', value: tagId },
      city: cityCode,
      startTimeRange:
        start && end ? { start: timestampFromDate(start), end: timestampFromDate(end) } : undefined,
    });
    const patience = new Promise<undefined>((resolve) => setTimeout(resolve, slotPatienceMs));
    const items = fillSlots(
      cursor ? shown : [],
      listCampaignItems(userItems),
      { tagId, isHomeCity },
      {
        joinedClubs: (await Promise.race([joinedClubs, patience])) ?? [],
        curatedPosts: (await Promise.race([curated, patience])) ?? [],
      },
    );
    return { items, nextCursor };
  }

  /** The next campaigns of the person's clubs on the chosen days; those shown when there is no answer. */
  private async loadJoinedClubs(shown: readonly FeedCard[]): Promise<readonly CampaignItem[]> {
    const { tagId, dateRange = {} } = this.filter;
    if (!this.args.isHomeCity || !isMixedTag(tagId)) return [];
    const { data } = await wrapAsViewState(peltraClient().callListRecommendOfMyClubs());
    return data
      ? listCampaignItems(data.items).filter(({ campaign }) =>
          isWithin(dateRange, readTime(campaign.startTime)),
        )
      : shown.filter(({ slot }) => slot === 'joinedClubs');
  }
}

/** The coming weekends, wherever something is going on. */
export class SuperWeekendViewModel extends CampaignListViewModel {
  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<CampaignItem>> {
    const request = {
      pagination: { cursor, limit },
      userLocationWgs84: readPosition(),
    };
    const { userItems, nextCursor } = await peltraClient().callListSuperWeekendPosts(request);
    return { items: listCampaignItems(userItems), nextCursor };
  }
}
