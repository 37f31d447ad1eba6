import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { toWgs84Message } from '#/platform/location/datum';
import { locationProvider } from '#/platform/location/locationProvider';
import { type CampaignItem, isComplete } from '#/post/shared/campaignItem';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { curatedPosts, curatedPostsKey } from './curatedPosts';
import { type FeedSlot, isMixedTag, slotAbove } from './feedSlots';
import type { DateRange } from './filters/dateRange';

interface FeedAnswer {
  userItems: Partial<CampaignItem>[];
  nextCursor: string;
}

function toPage({ userItems, nextCursor }: FeedAnswer): FetchedPage<CampaignItem> {
  return { items: userItems.filter(isComplete), nextCursor };
}

const readPosition = () => toWgs84Message(locationProvider.currentLocation);

export interface FeedFilter {
  tagId: number;
  dateRange: DateRange | undefined;
}

interface CampaignFeedArgs {
  cityCode: string;
  /** The person is in this city. */
  isHomeCity: boolean;
  tabTagId: number;
  filter: FeedFilter;
}

/** What is going on in a city, for one of its tabs. */
export class CampaignFeedViewModel extends CursorPagedViewModel<CampaignItem> {
  /** The next campaign of a club that the person belongs to. */
  joinedClubsItem: CampaignItem | undefined;
  private filter: FeedFilter;

  constructor(readonly args: CampaignFeedArgs) {
    super();
    this.filter = args.filter;
  }

  override onStart(): void {
    const { cityCode, tabTagId } = this.args;
    void curatedPosts.get(curatedPostsKey(cityCode, tabTagId));
    void this.loadJoinedClubs();
    super.onStart();
  }

  /** What stands above the card of this index, beside the campaigns that the filter lets through. */
  slotAbove(cardIndex: number): FeedSlot {
    return slotAbove(cardIndex, { ...this.args, tagId: this.filter.tagId });
  }

  /** Another filter empties the list at once: what it shows always belongs to the filter. */
  applyFilter(filter: FeedFilter): void {
    const { tagId, dateRange } = this.filter;
    if (filter.tagId === tagId && filter.dateRange === dateRange) return;
    this.filter = filter;
    void this.reloadViewState();
  }

  readonly refreshAll = (): void => {
    void this.loadJoinedClubs();
    void this.refresh();
  };

  private async loadJoinedClubs(): Promise<void> {
    if (!this.args.isHomeCity || !isMixedTag(this.args.tabTagId)) return;
    const { data } = await wrapAsViewState(peltraClient().callListRecommendOfMyClubs());
    if (!data) return;
    this.joinedClubsItem = data.items.find(isComplete);
    this.notify();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<CampaignItem>> {
    const { tagId, dateRange: { start, end } = {} } = this.filter;
    const answer = await peltraClient().callListRecommendedUsers({
      pagination: { cursor, limit },
      userLocationWgs84: readPosition(),
      choice: { case: 'postTagId', value: tagId },
      city: this.args.cityCode,
      startTimeRange:
        start && end ? { start: timestampFromDate(start), end: timestampFromDate(end) } : undefined,
    });
    return toPage(answer);
  }
}

/** The coming weekends, wherever something is going on. */
export class SuperWeekendViewModel extends CursorPagedViewModel<CampaignItem> {
  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<CampaignItem>> {
    const request = {
      pagination: { cursor, limit },
      userLocationWgs84: readPosition(),
    };
    return toPage(await peltraClient().callListSuperWeekendPosts(request));
  }
}
