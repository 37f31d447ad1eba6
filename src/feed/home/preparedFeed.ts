import { CityAndTagsModel } from '#/services/cityAndTags';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { type CampaignFeedArgs, CampaignFeedViewModel } from './campaignFeeds';

/** The first list of the home tab, loaded during the splash. */
let feed: { key: string; model: CampaignFeedViewModel } | undefined;
let isCityAskedFor = false;

export function prepareHomeTab(): void {
  const cities = getService(CityAndTagsModel);
  const stop = cities.cityTags.subscribe(() => {
    stop();
    const [tag] = cities.cityTags.getValue();
    const cityCode = cities.currentCity.getValue().data?.division?.code ?? '';
    if (!tag || !isCityAskedFor) return;
    const isHomeCity = cities.locatedCity.getValue()?.division?.code === cityCode;
    const args = { cityCode, isHomeCity, tabTagId: tag.id };
    const model = new CampaignFeedViewModel({
      ...args,
      filter: { tagId: tag.id, dateRange: undefined },
    });
    feed = { key: keyOf(args), model };
    model.onStart();
  });
  isCityAskedFor = true;
  void cities.loadCurrentCity();
}

/** Returns false when the home tab must load the city itself. */
export function takePreparedCity(): boolean {
  const isPrepared = isCityAskedFor;
  isCityAskedFor = false;
  return isPrepared;
}

/** Undefined for another city, tab or user, and after the list was closed. */
export function findPreparedFeed(args: FeedArgs): CampaignFeedViewModel | undefined {
  return feed?.key === keyOf(args) && !feed.model.isDisposed ? feed.model : undefined;
}

type FeedArgs = Omit<CampaignFeedArgs, 'filter'>;

const keyOf = ({ cityCode, isHomeCity, tabTagId }: FeedArgs) =>
  [getService(AppSession).token, cityCode, isHomeCity, tabTagId].join(' ');
