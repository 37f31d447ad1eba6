/*
 * Tests `PoiPickerModel` with real camera and search logic, while `fetch`, the timers, the cached
 * location and the city service are replaced. Requests are collected in `searches` in the order
 * they are sent, so a test picks by index which one is answered first. `moveMap` and `pushMap`
 * play the user's drag, without and with the end of the camera move.
 */
import { create } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, type MockInstance, vi } from 'vitest';
import { newLoadingViewState, newSuccessViewState, type ViewState } from '#/data/viewState';
import { emptyCurrentLocation } from '#/platform/location/currentLocation';
import { wgs84ToGcj02 } from '#/platform/location/datum';
import { GeoPoint } from '#/platform/location/geoPoint';
import { locationProvider } from '#/platform/location/locationProvider';
import { OperationalConfig_CitySchema as CitySchema } from '#/proto/gen/peltra/config_pb';
import { type City, CityAndTagsModel } from '#/services/cityAndTags';
import { clearServices, registerService } from '#/services/locator';
import { ValueNotifier } from '#/services/notifier';
import { PoiPickerModel } from './PoiPickerModel';

const locationWgs84 = { latitude: 30.2489, longitude: 120.2052 };
/**
 * The city comes in WGS-84 but the model works in GCJ-02, so the expected centre has to be
 * converted too.
 */
const cityCentre = wgs84ToGcj02(locationWgs84);
const lake = new GeoPoint(30.25, 120.14);
const hill = new GeoPoint(30.23, 120.11);

/** The requests of the model. Each waits until the test calls its `answer`. */
let searches: { query: URLSearchParams; answer(...names: string[]): Promise<void> }[];
let locate: MockInstance<typeof locationProvider.getCachedCurrentLocation>;
let model: PoiPickerModel;

/**
 * Advancing by 0 ms lets pending promise callbacks run without reaching the typing pause or other
 * later timers.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('location', { origin: 'http://phone.test' });
  searches = [];
  vi.stubGlobal('fetch', (url: string) => {
    return new Promise<Response>((resolve) => {
      const answer = async (...names: string[]) => {
        resolve(Response.json(names.map(toAnswer)));
        await settle();
      };
      searches.push({ query: new URL(url).searchParams, answer });
    });
  });
  locate = vi.spyOn(locationProvider, 'getCachedCurrentLocation');
  // By default the position is unknown, so the model stays in the city unless a test says
  // otherwise.
  locate.mockResolvedValue(emptyCurrentLocation);
  registerService(CityAndTagsModel, {
    currentCity: new ValueNotifier(newSuccessViewState(create(CitySchema, { locationWgs84 }))),
  } as Partial<CityAndTagsModel> as CityAndTagsModel);
  // The constructor already looks for a starting place, so the location spy and the city service
  // have to be ready before it runs.
  model = new PoiPickerModel(17);
});
afterEach(() => {
  model.dispose();
  clearServices();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** Places in one row. One of their numbers is sent as text, as some hosts do. */
const toAnswer = (name: string, index: number) => ({
  uid: name,
  name,
  latitude: '30.5',
  longitude: 120 + index / 10,
});

/**
 * Changes the camera without letting it rest. The model listens only to `cameraRests`, so this
 * alone starts no search.
 */
function moveMap(target: GeoPoint): void {
  model.map.followCamera({ ...model.map.cameraPosition, target });
}

function pushMap(target: GeoPoint): void {
  moveMap(target);
  model.map.restCamera();
}

const namesNearby = () => model.nearby.places.map(({ name }) => name);
const readCentre = (query: URLSearchParams) => ({
  latitude: Number(query.get('latitude')),
  longitude: Number(query.get('longitude')),
});

it('begins in the chosen city when the position is not known', async () => {
  model.onStart();
  await searches[0]?.answer('车站');
  expect(readCentre(searches[0]?.query as URLSearchParams)).toEqual({ ...cityCentre });
  // The answer puts this place at 30.5, 120, but the result has the city centre, because the
  // position of the pin replaces that of the place.
  expect(await model.confirmPickedPlace()).toMatchObject({ name: '车站', ...cityCentre });
});

it('starts at its subject, or else in the city that is known after a reload', async () => {
  // The city from `beforeEach` gives way to one that is still loading and becomes known only when
  // `loadCurrentCity` is called.
  clearServices();
  const currentCity = new ValueNotifier<ViewState<City>>(newLoadingViewState());
  const loadCurrentCity = async () =>
    currentCity.setValue(newSuccessViewState(create(CitySchema, { locationWgs84 })));
  registerService(CityAndTagsModel, {
    currentCity,
    loadCurrentCity,
  } as Partial<CityAndTagsModel> as CityAndTagsModel);
  // The user's own position is known as well, which shows that the subject wins: the map stays at
  // `hill` and does not go to `lake`.
  locate.mockResolvedValue({ ...emptyCurrentLocation, ...lake });
  model = new PoiPickerModel(17, hill);
  model.onStart();
  await settle();
  expect(model.map.cameraPosition).toMatchObject({ target: hill, zoom: 17 });
  model.dispose();

  locate.mockResolvedValue(emptyCurrentLocation);
  model = new PoiPickerModel(17);
  model.onStart();
  await settle();
  // The zoom of 17 is for a subject or the user's own position. A city opens with the model's city
  // zoom of 10.
  expect(model.map.cameraPosition).toMatchObject({ target: cityCentre, zoom: 10 });
  // `onStart` searches before the city is known, and its arrival starts another search, so the
  // last request is the one that matters.
  expect(readCentre(searches.at(-1)?.query as URLSearchParams)).toEqual({ ...cityCentre });
});

it.each([
  { does: 'goes to a position that comes late', hasBegun: false, end: hill },
  { does: 'leaves whoever has begun to choose where they are', hasBegun: true, end: lake },
])('$does', async ({ hasBegun, end }) => {
  locate.mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 3000));
    return { ...emptyCurrentLocation, ...hill };
  });
  model.onStart();
  // The push makes `pin` differ from `start`. The late position then changes only where keyword
  // searches begin, and the camera stays at `lake`.
  if (hasBegun) pushMap(lake);
  await vi.advanceTimersByTimeAsync(3000);
  expect(model.map.cameraPosition.target).toEqual(end);
  expect(readCentre(searches.at(-1)?.query as URLSearchParams)).toEqual({ ...end });
});

it('shows the places around the last stop, whichever answer comes last', async () => {
  model.onStart();
  pushMap(lake);
  pushMap(hill);
  // Request 0 comes from `onStart`, 1 from `lake` and 2 from `hill`. The answer to 1 arrives last
  // and must be dropped.
  await searches[2]?.answer('山顶');
  await searches[1]?.answer('湖边');
  expect(namesNearby()).toEqual(['山顶']);
});

it('names the place under the pin, also while the map is moving', async () => {
  model.onStart();
  await searches[0]?.answer('车站');
  moveMap(lake);
  // The camera has not rested yet, so confirming itself starts request 1 for `lake`. The push then
  // starts request 2 while the confirmation waits, and the wait has to go on to that one.
  const picked = model.confirmPickedPlace();
  pushMap(hill);
  await searches[1]?.answer('湖边');
  await searches[2]?.answer('山顶');
  expect(await picked).toMatchObject({ name: '山顶', ...hill });
});

it('returns a found place with its own position, and keeps the list', async () => {
  model.onStart();
  model.enterSearch();
  model.changeKeyword('公园');
  await vi.advanceTimersByTimeAsync(500);
  await searches[1]?.answer('一', '二', '三', '四', '五');
  model.selectFound(2);
  // A late answer for the earlier position of the pin.
  await searches[0]?.answer('车站');
  // The chosen name has index 2, so `toAnswer` gave it the longitude 120 + 2 / 10 = 120.2.
  // Selecting it moved the pin there.
  expect(await model.confirmPickedPlace()).toMatchObject({
    name: '三',
    ...new GeoPoint(30.5, 120.2),
  });
  // The camera rests where the model sent it, which is less than a metre from the pin. That counts
  // as no move, so the list stays and no third request is sent.
  model.map.restCamera();
  expect(namesNearby()).toEqual(['三', '一', '二', '四', '五']);
  expect(searches).toHaveLength(2);
  expect(model).toMatchObject({ isSearching: false, keyword: '', selectedIndex: 0 });
});

it('searches once for what is typed in one go, around the person and not around the map', async () => {
  model.onStart();
  pushMap(lake);
  model.changeKeyword('公');
  // The second change comes after 400 ms, before the pause of 500 ms is over, and cancels the
  // first timer. Only the second keyword is sent.
  await vi.advanceTimersByTimeAsync(400);
  model.changeKeyword('公园');
  await vi.advanceTimersByTimeAsync(500);
  const [, , search, ...more] = searches;
  expect(more).toEqual([]);
  expect(search?.query.get('keyword')).toBe('公园');
  // Dragging the map changes the pin but not `home`, from which keyword searches start.
  expect(readCentre(search?.query as URLSearchParams)).toEqual({ ...cityCentre });

  // A blank keyword sets no timer and clears the results at once, so the answer that is still on
  // its way must not bring them back.
  model.changeKeyword('  ');
  await search?.answer('人民公园');
  await vi.advanceTimersByTimeAsync(500);
  expect(model.found.places).toEqual([]);
  expect(searches).toHaveLength(3);
});

it('has no place to answer when the search has failed', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('no network')));
  model.onStart();
  // A failed search ends as a view state and not as a rejection, so the wait is over, the list is
  // empty and the result is undefined.
  expect(await model.confirmPickedPlace()).toBeUndefined();
  expect(model.nearby.answer.state).toBe('failed');
});
