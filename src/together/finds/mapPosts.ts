/*
 * Builds the campaign markers for a position. The city and the configuration supply the filters of
 * one request, whose answer is flattened into campaigns and then into map items.
 */
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { toWgs84Message } from '#/platform/location/datum';
import type { Coordinates } from '#/platform/location/geoPoint';
import { listCampaignItems } from '#/post/shared/campaignItem';
import { ensureOperationalConfig } from '#/services/operationalConfig';
import { findCityByLocation } from '#/together/location/shared/cityByLocation';
import { buildPostMapItem, type PostMapItem } from './mapItems';

const maxPosts = 50;
const daysAheadMs = 6 * 86_400_000;

/**
 * Returns campaigns near the position that start in the next six days. Operators select them with the "hot" tag.
 * Undefined when the tag or the city isn't known.
 */
export async function fetchMapPosts(position: Coordinates): Promise<PostMapItem[] | undefined> {
  // Neither lookup needs the other, so they run at the same time.
  const [city, config] = await Promise.all([
    findCityByLocation(position),
    ensureOperationalConfig(),
  ]);
  const tags = config?.postTags ?? [];
  const hotTag = tags.find(({ choice }) => choice.case === 'hot');
  // Leaves before the request. Undefined thus differs from an empty list, which means that the
  // search ran and found nothing to place.
  if (!hotTag || !city?.division) return undefined;
  // Cuts the time to whole seconds, so 5,999 ms becomes 5,000.
  const now = Math.floor(Date.now() / 1000) * 1000;
  const { userItems } = await peltraClient().callListRecommendedUsers({
    pagination: { cursor: '', limit: maxPosts },
    userLocationWgs84: toWgs84Message(position),
    choice: { case: 'postTagId', value: hotTag.id },
    city: city.division.code,
    startTimeRange: { start: timestampFromMs(now), end: timestampFromMs(now + daysAheadMs) },
  });
  // The empty array drops campaigns without a position.
  return listCampaignItems(userItems).flatMap((item) => buildPostMapItem(item, tags) ?? []);
}
