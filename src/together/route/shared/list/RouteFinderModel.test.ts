/*
 * Checks which list a RouteFinderModel shows as the category and the search text change. The
 * mocked card request spells out its query in the id of the route it returns, so comparing listed
 * ids also tells which category, keyword and page were asked for. Loads that the model starts by
 * itself give the test no promise, so the checks poll.
 */
import { create } from '@bufbuild/protobuf';
import { beforeEach, expect, it, vi } from 'vitest';
import { newLoadingViewState } from '#/data/viewState';
import { GetRouteConfigResponseSchema, RouteCategoryType } from '#/proto/gen/route_pb';
import { CityAndTagsModel } from '#/services/cityAndTags';
import { registerService } from '#/services/locator';
import { ValueNotifier } from '#/services/notifier';
import { fetchRouteCards, type RouteQuery } from '../fetchRouteCards';
import type { RouteCardItem } from '../RouteCardItem';
import { RouteFinderModel } from './RouteFinderModel';

const [hikes, walks] = [
  { id: 'hikes', type: RouteCategoryType.HIKING },
  { id: 'walks', type: RouteCategoryType.CITY_WALK },
];
/**
 * Comes first in the mocked config but isn't a walked type, so the model has to skip it and start
 * with "hikes".
 */
const sights = { id: 'sights', type: RouteCategoryType.SIGHTSEEING };

vi.mock('../routeConfig', () => ({
  fetchRouteConfig: async () =>
    create(GetRouteConfigResponseSchema, { routeCategories: [sights, hikes, walks] }),
}));
vi.mock('../fetchRouteCards');

registerService(CityAndTagsModel, {
  currentCity: new ValueNotifier(newLoadingViewState()),
  loadCurrentCity: async () => {},
} as Partial<CityAndTagsModel> as CityAndTagsModel);

/** Each search has two pages with one route each. The id of a route shows the request. */
async function answer({ categoryId, keyword, cursor }: RouteQuery) {
  // Empty parts drop out. The second page for "tea" in "hikes" has the cursor "after hikes tea",
  // and so the id "hikes tea after hikes tea".
  const id = [categoryId, keyword, cursor].filter(Boolean).join(' ');
  return { items: [{ id } as RouteCardItem], nextCursor: cursor ? '' : `after ${id}` };
}

const listIds = ({ list }: RouteFinderModel) => list?.viewState.data?.items.map(({ id }) => id);
const expectIds = (model: RouteFinderModel, ...ids: string[]) =>
  vi.waitFor(() => expect(listIds(model)).toEqual(ids));

let model: RouteFinderModel;

/**
 * Typing a keyword doesn't load a list yet; leaving the search box does.
 */
function search(keyword: string) {
  model.enterSearch();
  model.changeText(keyword);
  model.leaveSearch();
}

beforeEach(async () => {
  vi.mocked(fetchRouteCards).mockReset().mockImplementation(answer);
  model = new RouteFinderModel();
  model.onStart();
  // The first load must finish here, or else it could use up an answer that a test sets for one
  // call.
  await expectIds(model, 'hikes');
  return () => model.dispose();
});

it('loads further pages of the search, and then of the previous list', async () => {
  expect(model.categories.map(({ id }) => id)).toEqual(['hikes', 'walks']);
  search('tea');
  await expectIds(model, 'hikes tea');
  await model.list?.loadNextPage();
  await expectIds(model, 'hikes tea', 'hikes tea after hikes tea');

  // Needs no leaveSearch, since clearing the text shows the category's kept list at once. The next
  // page then follows that list's own cursor.
  model.changeText('');
  await expectIds(model, 'hikes');
  await model.list?.loadNextPage();
  await expectIds(model, 'hikes', 'hikes after hikes');
});

it('keeps the keyword in another category, also if it was not submitted', async () => {
  model.enterSearch();
  model.changeText('tea');
  expect(model.hasHistory).toBe(true);
  model.selectCategory(model.categories[1] as never);
  expect(model.hasHistory).toBe(false);
  await expectIds(model, 'walks tea');
  model.selectCategory(model.categories[0] as never);
  await expectIds(model, 'hikes tea');
});

it('loads each list once, and drops late answers', async () => {
  let release = () => {};
  vi.mocked(fetchRouteCards).mockImplementationOnce(async (query) => {
    await new Promise<void>((resolve) => {
      release = resolve;
    });
    return answer(query);
  });
  search('slow');
  search('quick');
  await expectIds(model, 'hikes quick');
  release();
  const count = vi.mocked(fetchRouteCards).mock.calls.length;
  // The list without a keyword was kept with its route, so showing it again sends no request.
  search('');
  await expectIds(model, 'hikes');
  expect(vi.mocked(fetchRouteCards).mock.calls.length).toBe(count);
});

it('retries a list after a failure', async () => {
  vi.mocked(fetchRouteCards).mockRejectedValueOnce(new Error('no network'));
  search('tea');
  await vi.waitFor(() => expect(model.list?.viewState.state).toBe('failed'));
  // Repeating a search normally changes nothing, but a failed list is replaced by a new one.
  search('tea');
  await expectIds(model, 'hikes tea');
});
