/*
 * Tests the city selection from the model down to the stores, with simulated geolocation,
 * permissions, backend and city page. `world` holds what these report; a test changes it and then
 * calls `start`, which loads the modules afresh while the database stays. Restarts within one test
 * therefore see what earlier starts have stored. Before each test, `world` and the database are
 * reset.
 */
import 'fake-indexeddb/auto';
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { IDBFactory } from 'fake-indexeddb';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { wgs84ToGcj02 } from '#/platform/location/datum';
import {
  GetRegionByLocationRequestSchema,
  GetRegionByLocationResponseSchema,
} from '#/proto/gen/location_pb';
import {
  OperationalConfig_CitySchema as CitySchema,
  GetConfigResponseSchema,
} from '#/proto/gen/peltra/config_pb';
import type { City } from '#/services/cityAndTags';

/**
 * The id equals the division code, so Shanghai with 310000 is recognized as the default city.
 */
const newCity = (id: string, name: string) =>
  create(CitySchema, { id, name, enabledTagIds: [1], division: { code: id } });
const shanghai = newCity('310000', '上海');
const hangzhou = newCity('330100', '杭州');
const suzhou = newCity('320500', '苏州');

const beijing = { latitude: 39.9, longitude: 116.4 };

/** The state of the phone and the backend. */
const world = {
  permission: 'granted',
  position: undefined as typeof beijing | undefined,
  /** The time until the phone finds its position. */
  searchMs: 0,
  region: undefined as City | undefined,
  isReachable: true,
  hasConfig: true,
  answer: Promise.resolve(),
  /** The user's choice on the city page. */
  choice: undefined as City | undefined,
};
/**
 * Receives the position of each region request that reaches the backend.
 */
const asked = vi.fn();
/**
 * Called when the phone is asked for its position, before it answers.
 */
const searched = vi.fn();
/**
 * A copy made before a test can change `world`. `beforeEach` writes it back into the same object,
 * which the mocks keep reading.
 */
const untouched = { ...world };

// Vitest moves `vi.mock` above the imports. `world` is read inside the returned functions, thus at
// the time of the call, when it exists and has the values of the running test.
vi.mock('./routes', () => ({ openCityPage: async () => world.choice }));
vi.mock('#/widgets/permission/appPermissions', () => ({
  requestAppPermissions: async () => ({ allGranted: world.permission === 'granted' }),
}));

beforeEach(() => {
  Object.assign(world, untouched);
  asked.mockClear();
  searched.mockClear();
  // A new factory means an empty database, so no city stored by one test reaches the next.
  vi.stubGlobal('indexedDB', new IDBFactory());
  vi.stubGlobal('navigator', {
    geolocation: { getCurrentPosition },
    permissions: { query: async () => ({ state: world.permission }) },
  });
  vi.stubGlobal('fetch', answerCall);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Answers after the call has returned, as a browser does. A search time uses `setTimeout`, so that
 * fake timers control it; otherwise a microtask is enough and needs no clock. Without a position
 * it reports code 2, position unavailable.
 */
const getCurrentPosition: Geolocation['getCurrentPosition'] = (onFound, onError) => {
  const { position: coords, searchMs } = world;
  searched();
  const answer = () => onFound({ coords, timestamp: Date.now() } as never);
  if (coords && searchMs) setTimeout(answer, searchMs);
  else if (coords) queueMicrotask(answer);
  else queueMicrotask(() => onError?.({ code: 2, message: '' } as never));
};

async function answerCall(url: string, { body }: { body: Uint8Array<ArrayBuffer> }) {
  if (!world.isReachable) throw new TypeError('Failed to fetch');
  // Any other call counts as the request for the configuration, which can fail on its own through
  // `hasConfig`.
  if (!url.includes('GetRegionByLocation')) {
    if (!world.hasConfig) throw new TypeError('Failed to fetch');
    const value = {
      operatingCities: [hangzhou, shanghai, suzhou],
      postTags: [{ id: 1, name: '徒步', showInFrontPageTabBar: true }],
    };
    const config = create(GetConfigResponseSchema, { choice: { case: 'operation', value } });
    return new Response(toBinary(GetConfigResponseSchema, config) as BodyInit);
  }
  // Recorded before `world.answer` is awaited, so a test can see that the request is under way and
  // act before the answer.
  asked(fromBinary(GetRegionByLocationRequestSchema, body).locationWgs84);
  const { region } = world;
  await world.answer;
  const found = create(GetRegionByLocationResponseSchema, { region });
  return new Response(toBinary(GetRegionByLocationResponseSchema, found) as BodyInit);
}

/** Simulates a restart of the app: only the stores remain. */
async function start() {
  const { readEntry } = await import('#/platform/storage/entryStore');
  await readEntry('', ''); // waits for running writes
  // From here on, imports create new modules, so state in module variables is gone as after a real
  // restart. That is why the modules are imported inside this function and not at the top.
  vi.resetModules();
  const { openConfigDatabase } = await import('#/data/stores/configDatabase');
  const { appKeyValueCache } = await import('#/data/stores/keyValueCache');
  const { requestContext } = await import('#/data/requestContext');
  await openConfigDatabase();
  await appKeyValueCache.openKeyValueBox('cities');
  requestContext.initRequestContext('http://peltra.test/api/');
  const { StoredCityAndTags } = await import('./StoredCityAndTags');
  const model = new StoredCityAndTags();
  return { model, nameOfCity: () => model.currentCity.getValue().data?.name };
}

it('shows the city of the position, asked for in WGS-84, and remembers it', async () => {
  Object.assign(world, { position: beijing, region: hangzhou });
  const { model, nameOfCity } = await start();
  await model.loadCurrentCity();
  expect(nameOfCity()).toBe('杭州');
  expect(model.locatedCity.getValue()?.id).toBe(hangzhou.id);
  expect(model.cityTags.getValue().map(({ name }) => name)).toEqual(['徒步']);
  const [sent] = asked.mock.lastCall ?? [];
  // Four digits allow a difference below 0.00005 degrees, much less than the shift between the two
  // datums in Beijing. The next check would thus fail for a position sent in GCJ-02.
  expect(sent.latitude).toBeCloseTo(beijing.latitude, 4);
  expect(sent.longitude).not.toBeCloseTo(wgs84ToGcj02(beijing).longitude, 4);
});

it.each([
  ['without a fix', { position: undefined }],
  ['far from every city', { region: undefined }],
  ['in a region without a name', { region: create(CitySchema) }],
  ['when the backend is out of reach', { isReachable: false }],
])('keeps the last city %s', async (_, trouble) => {
  // The first start succeeds and stores Hangzhou, which the later starts have to fall back on.
  Object.assign(world, { position: beijing, region: hangzhou });
  await (await start()).model.loadCurrentCity();

  Object.assign(world, trouble);
  // The second round shows that the start in trouble hasn't overwritten the stored city either.
  for (let starts = 0; starts < 2; starts += 1) {
    const { model, nameOfCity } = await start();
    await model.loadCurrentCity();
    expect(nameOfCity()).toBe('杭州');
  }
});

// The region request still works here, so a city is known. It must not be shown, as its tags come
// from the configuration. The same model recovers once the configuration is available.
it('shows no city without the configuration, also after a restart', async () => {
  Object.assign(world, { position: beijing, region: hangzhou, hasConfig: false });
  await (await start()).model.loadCurrentCity();
  const { model, nameOfCity } = await start();
  await model.loadCurrentCity();
  expect(model.currentCity.getValue().state).toBe('failed');

  world.hasConfig = true;
  await model.loadCurrentCity();
  expect(nameOfCity()).toBe('杭州');
  expect(model.cityTags.getValue()).toHaveLength(1);
});

// Hangzhou comes first in the configuration, so this result comes from the division code and not
// from the order.
it('shows the default city without a position', async () => {
  const { model, nameOfCity } = await start();
  await model.loadCurrentCity();
  expect(nameOfCity()).toBe('上海');
});

it('lets the user choose a city after they refuse the permission, and keeps that choice', async () => {
  world.permission = 'denied';
  const { model, nameOfCity } = await start();
  await model.loadCurrentCity();
  expect(nameOfCity()).toBe('点此获取位置');

  // The refusal leads to the city page, which closes without a choice. Next, Suzhou is a change,
  // and choosing it again is none.
  expect(await model.pickCity()).toBe(false);
  world.choice = suzhou;
  expect(await model.pickCity()).toBe(true);
  expect(await model.pickCity()).toBe(false);
  await model.recheckLocationPermission();
  expect(nameOfCity()).toBe('苏州');

  const nextDay = await start();
  await nextDay.model.loadCurrentCity();
  await nextDay.model.recheckLocationPermission();
  expect(nextDay.nameOfCity()).toBe('苏州');
});

it.each([2000, 9000])(
  'shows the default city after a second, and the city of a position found after %i ms',
  async (searchMs) => {
    Object.assign(world, { position: beijing, region: hangzhou, searchMs });
    const { model, nameOfCity } = await start();
    // With the configuration loaded beforehand, the default city waits for nothing but the timeout
    // of one second.
    await (await import('#/services/operationalConfig')).loadOperationalConfig();
    // Replaces just these two functions; other sources of asynchronous work keep running in real
    // time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    void model.loadCurrentCity();
    // The clock may move only after the search has begun, or its timer would start too late and
    // miss the planned time.
    await vi.waitFor(() => expect(searched).toHaveBeenCalled());
    await vi.advanceTimersByTimeAsync(1000);
    expect(nameOfCity()).toBe('上海');
    await vi.advanceTimersByTimeAsync(searchMs - 1000);
    await vi.waitFor(() => expect(nameOfCity()).toBe('杭州'));
    expect(model.locatedCity.getValue()?.id).toBe(hangzhou.id);
  },
);

it('follows changes of the permission in the settings', async () => {
  world.permission = 'denied';
  const { model, nameOfCity } = await start();
  await model.loadCurrentCity();
  Object.assign(world, { permission: 'granted', position: beijing, region: hangzhou });
  await model.recheckLocationPermission();
  expect(nameOfCity()).toBe('杭州');

  world.permission = 'denied';
  await model.recheckLocationPermission();
  expect(nameOfCity()).toBe('点此获取位置');
  // Just the name is replaced: the id still belongs to Hangzhou.
  expect(model.currentCity.getValue().data?.id).toBe(hangzhou.id);
});

// Holds back the answer of the backend, chooses Suzhou meanwhile, and then lets Hangzhou arrive,
// which must be dropped.
it('keeps a choice when the position arrives later', async () => {
  let answer = () => {};
  Object.assign(world, { position: beijing, region: hangzhou, choice: suzhou });
  world.answer = new Promise((resolve) => {
    answer = resolve;
  });
  const { model, nameOfCity } = await start();
  const load = model.loadCurrentCity();
  await vi.waitFor(() => expect(asked).toHaveBeenCalled());
  await model.pickCity();
  answer();
  await load;
  expect(nameOfCity()).toBe('苏州');
});
