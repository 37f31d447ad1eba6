/*
 * Tests RouteMapModel together with the real map controller and the real fetch functions; only the
 * clients and the toasts are replaced. Each request waits in the shared array "calls" until a test
 * answers or fails it by name, so a test decides in which order answers arrive. Fake timers let it
 * wait for the model without real delays. Where a test ends by expecting no pending calls, it also
 * proves that no needless request was sent.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { GeoPoint } from '#/platform/location/geoPoint';
import { MapViewController } from '#/platform/map/MapViewController';
import { type ListRoutesRequest, RouteService } from '#/proto/gen/route_pb';
import { TogetherService } from '#/proto/gen/together_pb';
import { showLoadFailure } from '#/widgets/toast/toasts';
import { RouteMapModel } from './RouteMapModel';

type Methods = typeof RouteService.method & typeof TogetherService.method;
type Answer<Name extends keyof Methods> = MessageInitShape<Methods[Name]['output']>;

interface Call {
  name: string;
  request: { id?: string; routeId?: string };
  resolve(answer: unknown): void;
  reject(error: Error): void;
}

/** Requests that aren't answered yet. */
const calls = vi.hoisted((): Call[] => []);

// Vitest moves this mock above the imports, so "calls" has to come from vi.hoisted to exist by
// then.
vi.mock('#/data/clients', () => {
  const client = new Proxy({} as Record<string, unknown>, {
    get: (_, name: string) => (request: Call['request']) =>
      new Promise((resolve, reject) => {
        // Cuts the prefix off the client's method name: "callListRoutes" is stored as
        // "ListRoutes". The service descriptors write "listRoutes", which is why take ignores
        // case.
        calls.push({ name: name.slice('call'.length), request, resolve, reject });
      }),
  });
  return { routeClient: () => client, togetherClient: () => client };
});
vi.mock('#/widgets/toast/toasts');

const methods = { ...RouteService.method, ...TogetherService.method };
const lake = new GeoPoint(30.25, 120.14);
const hill = new GeoPoint(30.35, 120.11);
/**
 * Has two points, because the model leaves routes with an empty track out of routesAround.
 */
const trackJson = new TextEncoder().encode(
  '[{"lat":30.25,"lng":120.14},{"lat":30.26,"lng":120.15}]',
);

let map: MapViewController;
let model: RouteMapModel;

/**
 * Advances the clock by nothing, but lets waiting promise callbacks run, so that the model has
 * handled an answer before the test goes on.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

/** Removes and returns the oldest pending call with this name, and of this route if there is an id. */
function take(name: keyof Methods, routeId?: string): Call {
  const index = calls.findIndex(
    (call) =>
      call.name.toLowerCase() === name.toLowerCase() &&
      (!routeId || [call.request.id, call.request.routeId].includes(routeId)),
  );
  // Without the check, an index of -1 would make splice remove the last call.
  const [call] = index < 0 ? [] : calls.splice(index, 1);
  if (!call) throw new Error(`no pending call of ${name} ${routeId ?? ''}`);
  return call;
}

async function answer<Name extends keyof Methods>(
  name: Name,
  value: Answer<Name>,
  routeId?: string,
): Promise<void> {
  take(name, routeId).resolve(create(methods[name].output, value as never));
  await settle();
}

const fail = async (name: keyof Methods, routeId?: string) => {
  take(name, routeId).reject(new Error('no network'));
  await settle();
};

/**
 * Unlike take, this compares the case too, so the name must start with a capital: "GetRoute".
 */
const countCalls = (name: string) => calls.filter((call) => call.name === name).length;
const listShown = () => model.routesAround.map(({ item }) => item.id);

/**
 * Listing routes takes two requests, one after the other. The model asks for tracks only after the
 * second answer.
 */
async function answerList(...ids: string[]) {
  await answer('listRoutes', { routes: ids.map((id) => ({ id, totalMileageMeter: 5000 })) });
  await answer('batchGetRouteSummary', {});
}

const answerTrack = (id: string) => answer('getRoute', { route: { title: id }, trackJson }, id);

/**
 * Fits only a route whose track is still being requested, since a loaded one sends no further
 * getRoute and take would throw. If this is the newest choice, a request for the people nearby
 * follows and stays pending.
 */
async function answerChoice(id: string) {
  await answerTrack(id);
  await answer('listRoutePoints', { points: [{ id: `point of ${id}` }] }, id);
  await answer('listIntelligence', { items: [{ intelligence: { id: `report of ${id}` } }] }, id);
}

function restCamera(target: GeoPoint) {
  map.followCamera({ ...map.cameraPosition, target });
  map.restCamera();
}

beforeEach(() => {
  vi.useFakeTimers();
  // Empties the array in place, because the mocked clients hold on to this very array.
  calls.length = 0;
  map = new MapViewController({ target: lake });
  model = new RouteMapModel(map, 'list');
  model.onStart();
});
afterEach(() => {
  model.dispose();
  vi.clearAllMocks();
  vi.useRealTimers();
});

it('shows the routes around the latest position of the map', async () => {
  restCamera(lake);
  restCamera(hill);
  const [byTheLake, onTheHill] = [take('listRoutes'), take('listRoutes')];
  const build = (id: string) =>
    create(methods.listRoutes.output, { routes: [{ id, totalMileageMeter: 5000 }] });
  onTheHill.resolve(build('hill'));
  await settle();
  await answer('batchGetRouteSummary', {});
  await answerTrack('hill');
  // The outdated load still asks for its summaries, so these need an answer too. Then its routes
  // are dropped, and no track is requested for "lake".
  byTheLake.resolve(build('lake'));
  await settle();
  await answer('batchGetRouteSummary', {});
  expect(listShown()).toEqual(['hill']);
  expect(calls).toEqual([]);
  const { currentLocationWgs84 } = onTheHill.request as ListRoutesRequest;
  // Two digits allow a difference below 0.005 degrees. That leaves room for the conversion of the
  // coordinates, but tells the hill from the lake, which are 0.1 degrees apart.
  expect(currentLocationWgs84?.latitude).toBeCloseTo(hill.latitude, 2);
});

it('loads each track once, and three at a time', async () => {
  restCamera(lake);
  await answerList('a', 'b', 'c', 'd', 'e');
  expect(countCalls('GetRoute')).toBe(3);
  await answerTrack('b');
  expect(listShown()).toEqual(['b']);
  // The answer for "b" has freed one place, which "d" takes: "a", "c" and "d" are pending, and "e"
  // waits.
  expect(countCalls('GetRoute')).toBe(3);

  // The map has moved: "e" is no longer needed, and "a" is still loading.
  restCamera(hill);
  await answerList('a', 'b', 'f');
  // The pending request for "a" serves both lists. "c" and "d" had begun before the move and still
  // need answers, but aren't listed. A request for "e" would remain in "calls" and fail the last
  // check.
  for (const id of ['a', 'c', 'd', 'f']) await answerTrack(id);
  expect(listShown()).toEqual(['a', 'b', 'f']);
  expect(calls).toEqual([]);
});

it('shows one toast for all failures, and retries when the map is moved', async () => {
  restCamera(lake);
  await answerList('a', 'b', 'c');
  for (const id of ['a', 'b', 'c']) await fail('getRoute', id);
  // The map rests at the same place, which normally loads nothing. After a failure it does, and a
  // second failure in a row shows no further toast.
  restCamera(lake);
  await fail('listRoutes');
  expect(showLoadFailure).toHaveBeenCalledOnce();

  restCamera(lake);
  await answerList('a');
  await answerTrack('a');
  expect(listShown()).toEqual(['a']);
  restCamera(hill);
  // The success before has ended the trouble, so this failure is told again. The routes listed so
  // far stay.
  await fail('listRoutes');
  expect(listShown()).toEqual(['a']);
  expect(showLoadFailure).toHaveBeenCalledTimes(2);
});

it.each([
  ['in their order', ['a', 'b']],
  ['the other way round', ['b', 'a']],
])('drops answers for the previous route: answers %s', async (_, order) => {
  void model.choose('a');
  void model.choose('b');
  for (const id of order) await answerChoice(id);
  expect(model.chosen).toMatchObject({
    id: 'b',
    points: [{ id: 'point of b' }],
    intelligence: [{ intelligence: { id: 'report of b' } }],
  });
  await answer('listNearbyUser', { users: [{ user: { id: 'somebody' } }] });
  model.select({ kind: 'point', id: 'point of b' });

  // The old route is cleared before choose first waits, so the check needs no settle.
  void model.choose('a');
  expect(model).toMatchObject({ chosen: undefined, selected: undefined, peopleNearby: [] });
});

it('shows the routes around again, and drops late answers for the chosen route', async () => {
  restCamera(lake);
  await answerList('a');
  await answerTrack('a');
  // The track is loaded already, so the route appears without a new getRoute.
  void model.choose('a');
  await settle();
  expect(listShown()).toEqual([]);
  // The map has moved to show the whole route.
  restCamera(hill);
  expect(countCalls('ListRoutes')).toBe(0);

  // The earlier routes are back at once, while a new list loads around the hill, where the map is
  // now.
  model.release();
  expect(listShown()).toEqual(['a']);
  await answer('listRoutePoints', { points: [{ id: 'point of a' }] });
  await answer('listIntelligence', {});
  expect(model.chosen).toBeUndefined();
  await answerList('b');
  await answerTrack('b');
  expect(listShown()).toEqual(['b']);
});

it('refreshes the chosen route, and keeps the selected marker and the view', async () => {
  const showAll = vi.spyOn(map, 'showAll');
  void model.choose('a');
  await answerChoice('a');
  model.select({ kind: 'report', id: 'report of a' });
  // Only the second call concerns the chosen route. It requests the points and reports again, but
  // not the track.
  model.refreshChosen(['another']);
  model.refreshChosen(['a']);
  const items = ['report of a', 'new'].map((id) => ({ intelligence: { id } }));
  await answer('listIntelligence', { items });
  // Failed points don't replace those shown before, while the new reports are taken over.
  await fail('listRoutePoints');
  expect(model.chosen?.intelligence).toHaveLength(2);
  expect(model.chosen?.points).toHaveLength(1);
  expect(model.selected?.id).toBe('report of a');
  // The map moves only when a track appears where there was none, so a refresh leaves the user's
  // view alone.
  expect(showAll).toHaveBeenCalledOnce();
});

it('sends no request for a route that is passed as a whole', async () => {
  const route = { id: 'kept', title: '', lengthMetres: 1, track: [lake, hill] };
  void model.choose('a');
  // Makes the choice of "a" outdated, so its answers are dropped below. It also marks the route as
  // updated by the page, and so refreshChosen sends nothing.
  model.show({ ...route, points: [], intelligence: [] });
  await answerChoice('a');
  model.refreshChosen(['kept']);
  expect(model.chosen?.id).toBe('kept');
  expect(calls).toEqual([]);
});

it('shows no other routes while a workout runs', async () => {
  restCamera(lake);
  const late = take('listRoutes');
  // Pausing makes the running load outdated, so its late answer can't bring routes back.
  model.pause();
  late.resolve(create(methods.listRoutes.output, { routes: [{ id: 'a', totalMileageMeter: 9 }] }));
  await settle();
  await answer('batchGetRouteSummary', {});
  restCamera(hill);
  expect(listShown()).toEqual([]);
  expect(calls).toEqual([]);
  // Loads around the hill, where the map came to rest during the pause.
  model.resume();
  await answerList('b');
  await answerTrack('b');
  expect(listShown()).toEqual(['b']);
});
