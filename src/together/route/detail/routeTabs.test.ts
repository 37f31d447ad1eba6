/*
 * Checks which tabs a route gets, depending on its type and on whether it is downloaded, and how
 * their names show counts.
 */
import { expect, it } from 'vitest';
import { RouteCategoryType } from '#/proto/gen/route_pb';
import { listRouteTabs } from './routeTabs';

const { HIKING, CITY_WALK } = RouteCategoryType;

it.each([
  ['on a hill', HIKING, false, '路线情报·3 路线详情 路线轨迹·1'],
  ['in a city', CITY_WALK, false, '路线情报·3 路线详情'],
  ['in a city, downloaded', CITY_WALK, true, '路线情报·3 路线详情'],
  ['of an unknown kind', undefined, false, '路线情报·3 路线详情'],
  ['downloaded and without a network', undefined, true, '路线情报·3 路线详情 路线轨迹·1'],
])('a route %s', (_, type, isDownloaded, names) => {
  // No walks still gives "路线轨迹·1", because the route's own track is counted, whereas 0 points
  // leave the name without a number.
  const facts = { reportCount: 3, pointCount: 0, walkCount: 0, hasMoreWalks: false };
  const tabs = listRouteTabs({ ...facts, type, isDownloaded });
  expect(tabs.map(({ name }) => name).join(' ')).toBe(names);
});

it('says when there are more tracks than it has counted', () => {
  // Ten loaded walks and the route's own track make 11, and the plus sign stands for pages not
  // loaded yet.
  const facts = { reportCount: 0, pointCount: 0, walkCount: 10, hasMoreWalks: true };
  const tabs = listRouteTabs({ ...facts, type: HIKING, isDownloaded: false });
  expect(tabs.at(-1)?.name).toBe('路线轨迹·11+');
});
