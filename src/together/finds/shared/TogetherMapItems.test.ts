/*
 * Checks how TogetherMapItems offers, reveals, drops and leads to finds, with the server, the way
 * search and the pet settings mocked. openMap builds a page around real notifiers, broadcasters
 * and a real map controller and starts the view model on it. A test then sends finds with report
 * and moves the user with walkTo. Subscribers react at once, so the state can mostly be read right
 * after an event; only work behind a promise or a timer must be awaited.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiCallError } from '#/data/errors';
import { EventBroadcaster } from '#/platform/location/eventBroadcaster';
import { createEmptyTrackPoint } from '#/platform/location/trackPoint';
import { MapViewController } from '#/platform/map/MapViewController';
import {
  type EventNearbyAttachablePoints_Point,
  type EventOpenChest,
  EventOpenChestSchema,
  EventNearbyAttachablePoints_PointSchema as PointSchema,
} from '#/proto/gen/pet_pb';
import { ValueNotifier } from '#/services/notifier';
import { type RouteOnMap, usedRoute } from '#/together/route/shared/routeChoice';
import { describeFind } from '../mapItems';
import { type MapPage, TogetherMapItems } from './TogetherMapItems';

const backend = vi.hoisted(() => ({ revealPet: vi.fn() }));
vi.mock('#/data/clients', () => ({
  petClient: () => ({ callRevealPetRefreshPoint: backend.revealPet }),
}));
// Vitest moves this call above the constants of the module. placeNorth can still be used, since it
// is read only when a way is searched.
vi.mock('#/platform/map/findWalkingWay', () => ({
  findWalkingWay: async () => ({ points: [placeNorth(100)], metres: 300 }),
}));
vi.mock('#/together/pet/shared/togetherConfig', () => ({
  loadPetConfig: async () => ({ itemTypes: [] }),
}));
vi.mock('../mapPosts', () => ({ fetchMapPosts: async () => [] }));

const route = { id: 'route' } as RouteOnMap;
/**
 * A degree of latitude is about 111,195 metres long, so placeNorth(60) adds about 0.00054 degrees.
 */
const placeNorth = (metres: number) => ({ latitude: 30 + metres / 111_195, longitude: 120 });

function openMap() {
  const position = new ValueNotifier({ ...createEmptyTrackPoint(new Date()), ...placeNorth(0) });
  const status = new ValueNotifier<'ongoing' | 'suspend' | 'none'>('ongoing');
  const isSharing = new ValueNotifier(true);
  const attachablePoints = new EventBroadcaster<EventNearbyAttachablePoints_Point>();
  const openedChests = new EventBroadcaster<EventOpenChest>();
  const camera = { lookAround: vi.fn(), returnToPerson: vi.fn() };
  const map = new MapViewController();
  const items = new TogetherMapItems({
    map,
    routes: { routesAround: [], subscribe: () => () => {} },
    camera,
    play: { position, status },
    live: { isSharing, attachablePoints, openedChests },
  } as unknown as MapPage);
  items.onStart();
  // The id is made of kind and distance, as in 'petRefreshPoint60'. A second report with the same
  // two therefore replaces the find instead of adding one.
  const report = (kind: 'petRefreshPoint' | 'chest', metres: number, revealed?: object) => {
    const choice = revealed && { case: 'revealed', value: revealed };
    const value = { id: kind + metres, locationGcj02: placeNorth(metres), choice };
    const point = { choice: { case: kind, value } } as MessageInitShape<typeof PointSchema>;
    attachablePoints.emit(create(PointSchema, point));
  };
  const walkTo = (metres: number) =>
    position.setValue({ ...position.getValue(), ...placeNorth(metres) });
  return { items, map, camera, status, isSharing, openedChests, report, walkTo };
}

beforeEach(() => {
  vi.useFakeTimers();
  // With a route in use, followRoute loads no campaigns, so the tests deal with pets and chests
  // only.
  usedRoute.setValue(route);
});

afterEach(() => {
  vi.useRealTimers();
});

const offered = ({ offer }: TogetherMapItems) => offer?.id;

it('offers a near find until the user has passed it or taps the map', () => {
  const { items, map, report, walkTo, isSharing } = openMap();
  report('petRefreshPoint', 60);
  expect(offered(items)).toBeUndefined();
  walkTo(20);
  expect(offered(items)).toBe('petRefreshPoint60');
  // The find is now 51 metres behind the user and out of reach. At 20 and at 100 it is 40 metres
  // away and within reach.
  walkTo(111);
  expect(offered(items)).toBeUndefined();
  walkTo(100);
  isSharing.setValue(false);
  expect(offered(items)).toBeUndefined();
  isSharing.setValue(true);
  expect(offered(items)).toBe('petRefreshPoint60');
  map.taps.emit(map.cameraPosition.target);
  // At 30 metres the pet is near again, but its id stays in letGoIds after the tap.
  walkTo(90);
  expect(offered(items)).toBeUndefined();
});

it('offers a pet only while the map has no markers', () => {
  const { items, map, status, report } = openMap();
  report('petRefreshPoint', 10);
  status.setValue('suspend');
  expect([items.hasMarkers, offered(items)]).toEqual([true, undefined]);
  // The card is hidden here, so this tap has nothing to dismiss, and the pet can be offered again
  // afterwards.
  map.taps.emit(map.cameraPosition.target);
  status.setValue('ongoing');
  expect([items.hasMarkers, offered(items)]).toEqual([false, 'petRefreshPoint10']);
});

it.each([
  ['shows who has shown itself without an answer', 0, '是茶团团！'],
  ['keeps a pet that is too far', 409, '草丛里有动静'],
  ['takes a pet that has left off the map', 404, undefined],
])('%s', async (_, httpStatus, title) => {
  const { items, report } = openMap();
  report('petRefreshPoint', 10);
  backend.revealPet.mockImplementation(async () => {
    // Status 0 stands for a lost answer. The live event has already replaced the find with the
    // revealed pet, and the failed call returns before dismissing it, so the card stays and names
    // the pet.
    if (!httpStatus) report('petRefreshPoint', 10, { petSpecies: { name: '茶团团' } });
    throw new ApiCallError(httpStatus, {}, '', '');
  });
  if (items.offer) await items.handleMapItemTap(items.offer);
  expect(items.offer && describeFind(items.offer).title).toBe(title);
});

it('removes pets, chests and the way to them when the workout ends', async () => {
  const { items, status, report } = openMap();
  report('petRefreshPoint', 300);
  const [far] = items.listFinds();
  if (far) await items.handleMapItemTap(far);
  expect(items.walk?.target).toBe(far);
  status.setValue('none');
  // putFind ignores finds that arrive without a workout, so this late report must not bring the
  // pet back.
  report('petRefreshPoint', 300);
  expect([items.listFinds(), items.walk]).toEqual([[], undefined]);
});

it('shows the content of a chest, also if it opens before it is on the map', async () => {
  const { items, report, openedChests } = openMap();
  const value = { chestId: 'chest10', items: [{ itemType: { name: '橘子' }, number: 2 }] };
  report('chest', 10);
  openedChests.emit(create(EventOpenChestSchema, value));
  // A reported chest waits for loadPetConfig, so the opening event came first and only stored the
  // loot. This lets the promises finish, and putFind then adds the loot to the chest.
  await vi.advanceTimersByTimeAsync(0);
  expect(items.offer).toMatchObject({ id: 'chest10', loot: '橘子×2' });
  const chest = items.offer;
  // The chest is already the chosen find because it is near, so a single tap dismisses it.
  if (chest) await items.handleMapItemTap(chest);
  expect(offered(items)).toBeUndefined();
});

it('shows the way to a far find beside the used route, and then follows the user again', async () => {
  const { items, map, camera, report, walkTo } = openMap();
  report('petRefreshPoint', 300);
  report('petRefreshPoint', 30);
  const far = [...items.listFinds()].find(({ id }) => id === 'petRefreshPoint300');
  if (!far) throw new Error('nothing was reported');
  await items.handleMapItemTap(far);
  await vi.advanceTimersByTimeAsync(9999);
  expect(items.focusedId).toBe(far.id);
  expect(items.walk?.way).toMatchObject([placeNorth(0), placeNorth(100), far.position]);
  // The focus ends after exactly 10,000 ms, but the walk stays.
  await vi.advanceTimersByTimeAsync(1);
  expect([items.focusedId, items.walk?.target.id]).toEqual([undefined, far.id]);

  await items.handleMapItemTap(far);
  map.taps.emit(map.cameraPosition.target);
  expect(items.focusedId).toBeUndefined();
  // The timer that ended the first focus leaves the camera alone. Only the tap on the map calls
  // this, hence one call in total.
  expect(camera.returnToPerson).toHaveBeenCalledOnce();
  expect(items.walk?.target.id).toBe(far.id);
  // The far pet is now 40 metres away, which ends the walk and offers the pet. The tap before has
  // dismissed the other one.
  walkTo(260);
  expect([items.walk, offered(items)]).toEqual([undefined, far.id]);
  expect(usedRoute.getValue()).toBe(route);
});
