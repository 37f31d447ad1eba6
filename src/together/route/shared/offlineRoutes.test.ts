/*
 * Tests the storage of downloaded routes against an in-memory IndexedDB, with the backend, the
 * maps and the picture cache replaced by fakes. The fakes read the shared `phone` object, so a
 * test changes the user, the title or the connection by assigning to it. Each test uses user ids
 * of its own, since neither the database nor the recorded pictures are emptied in between.
 */
import 'fake-indexeddb/auto';
import { create } from '@bufbuild/protobuf';
import { beforeEach, expect, it, vi } from 'vitest';
import { openUserObjectStore } from '#/data/stores/localDatabase';
import { DownloadOfflineRouteResponseSchema } from '#/proto/gen/route_pb';
import {
  deleteOfflineRoutes,
  downloadOfflineRoute,
  findOfflineRoute,
  isRouteDownloaded,
  listOfflineRoutes,
} from './offlineRoutes';

/**
 * Vitest moves `vi.mock` calls above the imports, so the state that their factories use has to be
 * hoisted as well.
 */
const phone = vi.hoisted(() => ({
  userId: 'Lin',
  title: '九溪',
  /** The pictures that each holder needs. */
  pictures: new Map<string, string[]>(),
  isOffline: false,
  hasRoute: true,
  maps: ['000', '330100'],
}));
vi.mock('#/services/locator', async (original) => ({
  ...(await original<object>()),
  // Reads the id at each call, so a test can switch the user while a download is running.
  getService: () => ({ getCurrentUserProfile: () => ({ id: phone.userId }) }),
}));
vi.mock('#/data/clients', () => ({
  routeClient: () => ({
    // Without `hasRoute` the answer still has its track and pictures, so the download gets as far
    // as writing the row before it fails.
    callDownloadOfflineRoute: async ({ routeId }: { routeId: string }) =>
      create(DownloadOfflineRouteResponseSchema, {
        ...(phone.hasRoute && { route: { id: routeId, title: phone.title, difficulty: 3 } }),
        trackJson: new TextEncoder().encode('[{"lat":"30.2","lng":120.1}]'),
        requireCaching: { image: [`${phone.title}.webp`] },
        creator: { id: 'u1', nickname: '阿岚' },
        contributors: [{ nickname: '小满' }, { nickname: '老周' }],
      }),
  }),
}));
vi.mock('#/together/location/shared/offlineMaps/keepRouteMaps', () => ({
  loadRouteMaps: async () => phone.maps,
}));
vi.mock('#/platform/map/keptCities', () => ({
  listKeptCities: async () => phone.maps.map((cityCode) => ({ cityCode })),
}));
vi.mock('#/platform/pictureCache/keptPictures', () => ({
  // Adds to the holder's pictures, as old and new ones are both needed until the row is written.
  // The returned function restores the earlier list.
  keepPictures: async (holder: string, addresses: string[]) => {
    if (phone.isOffline) throw new TypeError('Failed to fetch');
    const before = phone.pictures.get(holder) ?? [];
    phone.pictures.set(holder, [...before, ...addresses]);
    return async () => phone.pictures.set(holder, before);
  },
  // Keeps just the pictures that are still needed; without a list the holder ends up with none.
  releasePictures: async (holder: string, stillNeeded: string[] = []) => {
    phone.pictures.set(holder, stillNeeded);
  },
}));

const listTitles = async () => (await listOfflineRoutes()).map(({ route }) => route.title);

// Leaves `userId`, `maps` and `pictures` as they are. The maps that one test removes stay removed
// for the tests after it.
beforeEach(() => Object.assign(phone, { title: '九溪', isOffline: false, hasRoute: true }));

it('stores a complete route, and replaces it by a second download', async () => {
  phone.userId = 'Lin';
  await downloadOfflineRoute('r1');
  expect(await findOfflineRoute('r1')).toMatchObject({
    route: { id: 'r1', title: '九溪', difficulty: 3 },
    trackJson: new TextEncoder().encode('[{"lat":"30.2","lng":120.1}]'),
    creator: { nickname: '阿岚' },
    contributors: [{ nickname: '小满' }, { nickname: '老周' }],
  });

  phone.title = '九溪十八涧';
  await downloadOfflineRoute('r1');
  expect(await listTitles()).toEqual(['九溪十八涧']);
  // Between the two steps the holder had both pictures. The old one is released only after the new
  // row is stored.
  expect(phone.pictures.get('Lin r1')).toEqual(['九溪十八涧.webp']);

  await deleteOfflineRoutes(['r1']);
  expect(await isRouteDownloaded('r1')).toBe(false);
  expect(phone.pictures.get('Lin r1')).toEqual([]);
});

it('keeps the old copy and its pictures when a download fails, and never stores a part', async () => {
  phone.userId = 'Chen';
  await downloadOfflineRoute('r1');
  // Offline, the fake fails in `keepPictures`, which comes before the write: `r1` keeps its old
  // row and `r2` gets none.
  Object.assign(phone, { title: '另一个', isOffline: true });
  await expect(downloadOfflineRoute('r1')).rejects.toThrow();
  await expect(downloadOfflineRoute('r2')).rejects.toThrow();
  expect(await listTitles()).toEqual(['九溪']);

  // Now the pictures are kept first and the write fails because the answer has no route. The new
  // title's picture must be taken back, which leaves only the old one.
  Object.assign(phone, { isOffline: false, hasRoute: false });
  await expect(downloadOfflineRoute('r1')).rejects.toThrow();
  expect(phone.pictures.get('Chen r1')).toEqual(['九溪.webp']);
});

it('counts a route as downloaded only with its maps', async () => {
  phone.userId = 'Qian';
  await downloadOfflineRoute('r1');
  expect(await isRouteDownloaded('r1')).toBe(true);
  // Somebody else has deleted their account on this phone.
  phone.maps = [];
  // The row is still there and still listed; only the check against the kept maps turns false.
  expect(await isRouteDownloaded('r1')).toBe(false);
  expect(await listTitles()).toEqual(['九溪']);
});

it('stores a download for the user who started it, also after a change of the user', async () => {
  phone.userId = 'Mei';
  // Not awaited, so the user changes while the request is still open. The download must already
  // have read its user id by then.
  const download = downloadOfflineRoute('r1');
  phone.userId = 'Wu';
  await Promise.all([download, openUserObjectStore('Wu')]);
  expect(await listTitles()).toEqual([]);
  phone.userId = 'Mei';
  expect(await listTitles()).toEqual(['九溪']);
});

it('stores no plain text in a browser without cryptography', async () => {
  // Browsers leave `crypto.subtle` undefined outside secure contexts; the getter imitates that.
  const subtle = vi.spyOn(crypto, 'subtle', 'get').mockReturnValue(undefined as never);
  phone.userId = 'Zhao';
  await downloadOfflineRoute('r1');
  expect(await listTitles()).toEqual(['九溪']);
  const { rows } = await openUserObjectStore('Zhao');
  const [row] = await rows.getAll('routes');
  // Without this check, an empty value would also pass the next one.
  expect(row?.sealed.length).toBeGreaterThan(0);
  expect(new TextDecoder().decode(row?.sealed)).not.toContain('九溪');
  subtle.mockRestore();
});
