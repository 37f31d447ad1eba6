/*
 * Runs the operational configuration through simulated starts of the app against a stubbed
 * `fetch`, and checks which banners are shown at a fixed time. A test sets `cities` to choose the
 * backend's answer, calls `start` for fresh modules, and collects with `watch` the city names of
 * each configuration that is yielded. The fake IndexedDB outlives a `start`, so a second start in
 * the same test finds what the first one cached.
 */
import 'fake-indexeddb/auto';
import { create, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import {
  DisplayPlatform,
  GetConfigResponseSchema,
  type OperationalConfig,
  OperationalConfigSchema,
} from '#/proto/gen/peltra/config_pb';
import { selectBanners } from './operationalConfig';

/** The cities in the backend's answer; `undefined` while it can't be reached. */
let cities: string[] | undefined;
let calls: number;
/**
 * Gives each test an environment name of its own, so that the cache of one test can't be found by
 * the next.
 */
let environments = 0;

beforeEach(() => {
  calls = 0;
  environments += 1;
  vi.stubGlobal('fetch', async () => {
    calls += 1;
    if (!cities) throw new TypeError('Failed to fetch');
    const value = { operatingCities: cities.map((name) => ({ name })) };
    const answer = create(GetConfigResponseSchema, { choice: { case: 'operation', value } });
    return new Response(toBinary(GetConfigResponseSchema, answer) as BodyInit);
  });
});

afterEach(() => {
  vi.unstubAllGlobals();
});

/** Simulates a start of the app: only the stores are kept. */
async function start(envName = `environment ${environments}`) {
  // Resets module state such as `parsed` and `isRefreshed`. The imports have to come after it and
  // be dynamic, or they would give the modules of the previous start.
  vi.resetModules();
  const { openConfigDatabase, getEnvConfig } = await import('#/data/stores/configDatabase');
  const { requestContext } = await import('#/data/requestContext');
  await openConfigDatabase();
  getEnvConfig().envName = envName;
  requestContext.initRequestContext('http://peltra.test/api/');
  return import('./operationalConfig');
}

const namesOf = (config?: OperationalConfig) => config?.operatingCities.map(({ name }) => name);

async function watch({ watchOperationalConfig }: Awaited<ReturnType<typeof start>>) {
  const seen = [];
  for await (const config of watchOperationalConfig()) seen.push(namesOf(config));
  return seen;
}

describe('the operational configuration', () => {
  it('yields the cached configuration, then the new one only if it differs', async () => {
    cities = ['杭州'];
    expect(await watch(await start())).toEqual([['杭州']]);
    // This start calls the backend again, but the equal JSON keeps the same parsed object, so
    // nothing is yielded a second time.
    expect(await watch(await start())).toEqual([['杭州']]);

    cities = ['杭州', '成都'];
    const app = await start();
    expect(await Promise.all([watch(app), watch(app)])).toEqual([
      [['杭州'], ['杭州', '成都']],
      [['杭州'], ['杭州', '成都']],
    ]);
    expect(await watch(app)).toEqual([['杭州', '成都']]);
    // One call for each of the three starts: the two parallel watchers share `runningLoad`, and
    // the last watcher finds `isRefreshed` set.
    expect(calls).toBe(3);
  });

  it('works without a network once it is cached, for each environment', async () => {
    cities = undefined;
    const first = await start();
    expect(await first.ensureOperationalConfig()).toBeUndefined();
    expect(await watch(first)).toEqual([]);

    cities = ['杭州'];
    // The failed load has set `isRefreshed` too, but an empty cache makes the same run ask again.
    expect(await watch(first)).toEqual([['杭州']]);

    cities = undefined;
    const later = await start();
    expect(namesOf(await later.ensureOperationalConfig())).toEqual(['杭州']);
    expect(await watch(later)).toEqual([['杭州']]);
    expect((await start('elsewhere')).cachedOperationalConfig()).toBeUndefined();
  });

  it('keeps the cached configuration when an answer has none', async () => {
    cities = ['杭州'];
    await (await start()).ensureOperationalConfig();
    // An empty body is a valid protobuf message with no field set, so `choice` has no case.
    vi.stubGlobal('fetch', async () => new Response());
    expect(await watch(await start())).toEqual([['杭州']]);
  });
});

/**
 * Has to stand above the table: `at` is hoisted, but it reads `now` as soon as the rows are built.
 */
const now = Date.UTC(2024, 5, 1);

// Both limits are exclusive, so `at(0)` fails as an end and as a begin, while an end just 1 ms
// later passes. A missing `beginTime` counts as 0, long past.
test.each<[string, boolean, MessageInitShape<typeof OperationalConfigSchema>['bannerItems']]>([
  ['one that runs', true, [{ displayPlatform: DisplayPlatform.ALL, endTime: at(1) }]],
  ['one for the app', true, [{ displayPlatform: DisplayPlatform.APP, endTime: at(1) }]],
  ['one that ends now', false, [{ displayPlatform: DisplayPlatform.ALL, endTime: at(0) }]],
  [
    'one that begins now',
    false,
    [{ displayPlatform: DisplayPlatform.ALL, beginTime: at(0), endTime: at(1) }],
  ],
  ['one for elsewhere', false, [{ displayPlatform: DisplayPlatform.WECHAT, endTime: at(1) }]],
])('of the banners, %s shows: %s', (_, isShown, bannerItems) => {
  const config = create(OperationalConfigSchema, { bannerItems });
  expect(selectBanners(config, now)).toHaveLength(isShown ? 1 : 0);
});

function at(offsetMs: number) {
  return timestampFromMs(now + offsetMs);
}
