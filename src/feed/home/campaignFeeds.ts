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
import { type DateRange, isWithin } from './filters/campaignDates';

/** Timeout for the extra cards. Later ones would push down the campaigns that the user is about to tap. */
const slotTimeoutMs = 1000;

const readPosition = () => toWgs84Message(locationProvider.currentLocation);

export interface FeedFilter {
  tagId: number;
  dateRange: DateRange | undefined;
}

export interface CampaignFeedArgs {
  cityCode: string;
  /** Whether the user is in this city. */
  isHomeCity: boolean;
  tabTagId: number;
  filter: FeedFilter;
}

/** The campaigns of one tab in a city. */
export class CampaignFeedViewModel extends CampaignListViewModel<FeedCard> {
  private filter: FeedFilter;

  constructor(private readonly args: CampaignFeedArgs) {
    super();
    this.filter = args.filter;
  }

  /** Does nothing for a model that was prepared during the splash. */
  override onStart(): void {
    if (this.viewState.state === 'init') super.onStart();
  }

  /** Clears the list at once, so that it never shows campaigns of the old filter. */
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
    const curatedKey = curatedPostsKey(cityCode, tabTagId);
    const curated = curatedPosts.get(curatedKey);
    const joinedClubs = cursor ? undefined : this.loadJoinedClubs(shown);

    const { userItems, nextCursor } = await peltraClient().callListRecommendedUsers({
      pagination: { cursor, limit },
      userLocationWgs84: readPosition(),
      choice: { case: 'postTagId', value: tagId },
      city: cityCode,
      startTimeRange:
        start && end ? { start: timestampFromDate(start), end: timestampFromDate(end) } : undefined,
    });
    const timeout = new Promise<undefined>((resolve) => setTimeout(resolve, slotTimeoutMs));
    const newest = (await Promise.race([curated, timeout])) ?? curatedPosts.peek(curatedKey) ?? [];
    const items = fillSlots(
      cursor ? shown : [],
      listCampaignItems(userItems),
      { tagId, isHomeCity },
      {
        joinedClubs: (await Promise.race([joinedClubs, timeout])) ?? [],
        curatedPosts: newest.filter(({ campaign }) =>
          isWithin(this.filter.dateRange ?? {}, readTime(campaign?.startTime)),
        ),
      },
    );
    return { items, nextCursor };
  }

  /** Campaigns of the user's clubs on the chosen days. After a failure, the ones that are already shown. */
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

/** Campaigns on the coming weekends in all cities. */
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
