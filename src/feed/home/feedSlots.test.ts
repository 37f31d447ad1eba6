/*
 * Checks which kind of extra card belongs in a slot, and how `fillSlots` places such cards over
 * two pages. Campaigns are single letters and extra cards stand in brackets, so an expected feed
 * reads as one line.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import type { CampaignItem } from '#/post/shared/campaignItem';
import { CuratedPostSchema } from '#/proto/gen/ad_pb';
import { CampaignSchema, PostSchema } from '#/proto/gen/peltra/campaign_pb';
import { type FeedCard, fillSlots, slotAbove } from './feedSlots';

// The clubs get a slot only at index 1, in a mixed tab, in the home city. The other rows each
// break one of these conditions. Tag 347 is mixed and 101 is not.
it.each([
  [0, -1, true, 'curatedPost'],
  [1, -1, true, 'joinedClubs'],
  [1, 347, true, 'joinedClubs'],
  [1, 101, true, 'curatedPost'],
  [1, -1, false, 'curatedPost'],
  [2, -1, true, 'curatedPost'],
])('above card %i of tag %i (home: %s) stands %s', (index, tagId, isHomeCity, slot) => {
  expect(slotAbove(index, { tagId, isHomeCity })).toBe(slot);
});

const itemOf = (id: string): CampaignItem => ({
  post: create(PostSchema, { id }),
  campaign: create(CampaignSchema, { id }),
});
/**
 * `index` counts the backend's campaigns only. In the case of both pages, `q` with index 3 stands
 * above `d`, the fourth campaign, although it is the seventh card.
 */
const curate = (id: string, index: number) => create(CuratedPostSchema, { ...itemOf(id), index });
const describeCard = ({ campaign, slot }: FeedCard) => (slot ? `(${campaign.id})` : campaign.id);

it.each([
  ['nothing to place', '', [], 'a b c d'],
  ['the clubs below the first card', 'x y', [], 'a (x) b c d'],
  ['the next of the clubs when the first one stands above', 'a y', [], 'a (y) b c d'],
  ['none of the clubs when all stand above', 'a', [], 'a b c d'],
  ['curated posts in both pages', 'x', [curate('p', 0), curate('q', 3)], '(p) a (x) b c (q) d'],
  ['no curated post a second time', '', [curate('a', 2), curate('p', 9)], 'a b c d'],
])('places %s', (_, clubs, curatedPosts, expected) => {
  const content = { joinedClubs: clubs.split(' ').filter(Boolean).map(itemOf), curatedPosts };
  const place = { tagId: -1, isHomeCity: true };
  const first = fillSlots([], ['a', 'b'].map(itemOf), place, content);
  // Passes the first page as `shown`, so that counting goes on at campaign 2 and cards placed
  // above are not repeated.
  const second = fillSlots(first, ['c', 'd'].map(itemOf), place, content);
  expect([...first, ...second].map(describeCard).join(' ')).toBe(expected);
});
