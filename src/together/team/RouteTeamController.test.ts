/*
 * Runs a RouteTeamController against a backend, a cache and a live session that exist only in
 * memory, under a fake clock. A test sets `backend.answers`, pushes an event through a notifier of
 * `live`, lets promises or time advance, and then reads the controller's mates, the used route,
 * the current team or the recorded calls. Many cases are about order: answers that arrive late,
 * requests that fail at first, and switches of the route that overlap with a dialog or with the
 * user's own choice.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { waitForForeground } from '#/platform/foreground';
import type { Team } from '#/proto/gen/team_pb';
import { Type } from '#/proto/gen/together_pb';
import { ValueNotifier } from '#/services/notifier';
import type { TogetherLiveSession } from '#/together/live/shared/TogetherLiveSession';
import { keepRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { RouteTeamController } from './RouteTeamController';
import { currentTeam } from './shared/currentTeam';

interface Call {
  name: string;
  request: Record<string, unknown>;
}

/**
 * The factories given to vi.mock run before the module's ordinary constants exist, so the state
 * they share with the tests has to be created with vi.hoisted.
 */
const stored = vi.hoisted(() => new Map<string, string>());
const backend = vi.hoisted(() => ({
  calls: [] as Call[],
  answers: {} as Record<string, unknown>,
}));

vi.mock('#/data/clients', () => {
  // Answers to whatever method is called, so a new request needs no new mock: callGetRoute is
  // recorded as GetRoute. All three clients share this object, and with it one set of names.
  const client = new Proxy({} as Record<string, unknown>, {
    get: (_, method: string) => async (request: Call['request']) => {
      const name = method.slice('call'.length);
      backend.calls.push({ name, request });
      // Looked up at the time of the call. A test can therefore replace an answer while an earlier
      // request still waits for its own.
      const answer = backend.answers[name];
      // A function is called anew for each request, which allows answers that depend on the
      // request or fail; anything else is returned as it is. A promise keeps the caller waiting
      // until it settles.
      return typeof answer === 'function' ? answer(request) : answer;
    },
  });
  return { peltraClient: () => client, routeClient: () => client, teamClient: () => client };
});
vi.mock('#/data/stores/keyValueCache', () => {
  const box = {
    // A missing key reads as an empty string, not as undefined.
    readKeyValueString: async (key: string) => stored.get(key) ?? '',
    putKeyValue: async (key: string, value: string) => void stored.set(key, value),
    removeKeyValue: async (key: string) => void stored.delete(key),
  };
  return { userKeyValueCache: { box } };
});
// Without a factory these modules are mocked automatically: their functions return undefined, so
// waiting for the foreground or for the maps ends at once unless a test sets another answer.
vi.mock('#/platform/foreground');
vi.mock('#/together/location/shared/offlineMaps/keepRouteMaps');
vi.mock('#/widgets/dialog/confirmDialog');
vi.mock('#/widgets/toast/toasts');

/**
 * The track is JSON in bytes, with two points 0.01 degrees of latitude apart.
 */
const trackJson = new TextEncoder().encode('[{"lat":30.2,"lng":120.1},{"lat":30.21,"lng":120.1}]');
/**
 * Carries no ID, and the same answer serves for each route. The ID that the tests read from
 * usedRoute therefore comes from what was requested, not from this answer.
 */
const route = { route: { title: '后山' }, trackJson };
const team = { id: 'team', currentRouteId: 'hill', mqttSubscriptionTopic: 'topic' };
const place = { latitude: 30.2, longitude: 120.1 };
const member = (id: string) => ({
  userProfile: { id, nickname: id },
  currentLocationGcj02: place,
});

let live: ReturnType<typeof createLive>;
let controller: RouteTeamController;
/**
 * The route that the simulated backend holds for the team. GetCurrentTeam reads it on each call,
 * so changing it is a switch without an event.
 */
let teamRouteId: string;

/**
 * Holds just the parts of the session that these tests use, hence the cast where the controller is
 * built. The duration is in milliseconds and the step count has a fraction, so the report test
 * sees both converted.
 */
function createLive() {
  return {
    isConnected: new ValueNotifier(false),
    teamTopic: new ValueNotifier(''),
    teamLocation: new ValueNotifier<object | undefined>(undefined),
    teamMembers: new ValueNotifier<object | undefined>(undefined),
    teamRoute: new ValueNotifier<object | undefined>(undefined),
    workout: {
      status: new ValueNotifier('none'),
      currentActivity: new ValueNotifier({
        totalDistanceMeter: 1200,
        activeCalories: 64_000,
        duration: 605_900,
        totalStepCount: 1800.5,
      }),
    },
  };
}

/** The backend tells a switch after it has taken place. */
function switchRoute(routeId: string) {
  // Has to precede the event, or a reload triggered by it would still find the old route.
  teamRouteId = routeId;
  live.teamRoute.setValue({ teamId: team.id, userId: 'ann', event: { routeId } });
}

/**
 * Lets pending promises and timers that are already due run, without moving the clock forward.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
const listCalls = (name: string) => backend.calls.filter((call) => call.name === name);

async function connect() {
  live.isConnected.setValue(true);
  await settle();
}

/**
 * Sends a random latitude, so that two moves in a row give different positions. The default team
 * is the user's own; another ID makes it a foreign event.
 */
function moveMember(userId: string, teamId = team.id) {
  const locationWgs84 = { latitude: 30.2 + Math.random() / 100, longitude: 120.1 };
  live.teamLocation.setValue({ teamId, userId, record: { locationWgs84 } });
}

beforeEach(() => {
  // Needed before the controller exists, so that the timers it starts are fake ones.
  vi.useFakeTimers();
  // Emptied in place, since the mocked clients hold on to the same `backend` object.
  backend.calls.length = 0;
  teamRouteId = 'hill';
  backend.answers = {
    GetCurrentTeam: () => ({ currentTeam: { ...team, currentRouteId: teamRouteId } }),
    ListMembers: { members: ['me', 'ann'].map(member), nextCursor: '' },
    GetRoute: route,
    ListRoutePoints: { points: [] },
    ListIntelligence: { items: [] },
    GetProfileV2: { base: { nickname: 'ann' } },
  };
  stored.clear();
  live = createLive();
  controller = new RouteTeamController(live as unknown as TogetherLiveSession, 'me');
  // Nothing is connected yet at this point. Tests call connect() themselves, often after preparing
  // a held or failing answer.
  controller.onStart();
});
afterEach(() => {
  controller.dispose();
  // The used route belongs to a module and outlives the controller, so it would leak into the next
  // test. The call counts cleared below would do the same.
  usedRoute.setValue(undefined);
  vi.clearAllMocks();
  vi.useRealTimers();
});

test('reports the workout to a team that is joined during it, and stops at a pause', async () => {
  live.workout.status.setValue('ongoing');
  await vi.advanceTimersByTimeAsync(120_000);
  const listReports = () => listCalls('UpdateActivitySummary');
  // Two minutes of workout without a team send nothing.
  expect(listReports()).toEqual([]);
  await connect();
  // The first report goes out on joining, without waiting for the next minute. 605,900 ms become
  // 605 full seconds, and 1800.5 steps become 1800.
  expect(listReports().map(({ request }) => request)).toEqual([
    {
      teamId: 'team',
      distanceMeters: 1200,
      workKilojoules: 64_000,
      duration: { seconds: 605n },
      stepCount: 1800,
    },
  ]);
  await vi.advanceTimersByTimeAsync(120_000);
  // One report on joining plus one for each of the two minutes.
  expect(listReports()).toHaveLength(3);
  live.workout.status.setValue('suspend');
  await vi.advanceTimersByTimeAsync(120_000);
  expect(listReports()).toHaveLength(3);
  live.workout.status.setValue('ongoing');
  // Resuming reports at once, too, which makes the fourth.
  expect(listReports()).toHaveLength(4);
  controller.dispose();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(listReports()).toHaveLength(4);
});

test('moves members with each event, and limits the rate of requests for the list', async () => {
  await connect();
  await settle();
  // Ben is in the backend's list from here on, but the controller has loaded only the list with
  // ann.
  backend.answers.ListMembers = { members: ['me', 'ann', 'ben'].map(member), nextCursor: '' };
  const listMates = () => controller.mates.map(({ profile }) => profile.id);
  // Five rounds of 200 ms make one second full of events, among them some from ben, whom the
  // loaded list lacks.
  for (let event = 0; event < 5; event++) {
    for (const id of ['ann', 'ben', 'me']) moveMember(id);
    moveMember('ann', 'other team');
    const { latitude } = controller.mates[0]?.position ?? {};
    moveMember('ann');
    expect(controller.mates[0]?.position.latitude).not.toBe(latitude);
    await vi.advanceTimersByTimeAsync(200);
  }
  expect(listMates()).toEqual(['ann']);
  // Still the one request from connecting: ben's events ask for a new list, but it has to wait.
  expect(listCalls('ListMembers')).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1000);
  expect(listMates()).toEqual(['ann', 'ben']);
  expect(listCalls('ListMembers')).toHaveLength(2);
  // An event without a record takes the member off the map, without a new list.
  live.teamLocation.setValue({ teamId: team.id, userId: 'ann' });
  expect(listMates()).toEqual(['ben']);
});

test('counts the minutes since the last news of a member: an event, or another position in the list', async () => {
  await connect();
  const readMinutes = () => controller.mates.map(({ quietMinutes }) => quietMinutes);
  await vi.advanceTimersByTimeAsync(1000);
  moveMember('ann');
  // The list repeats the position that is already shown, so it counts as no news and the minutes
  // go on.
  backend.answers.ListMembers = {
    members: [{ ...member('ann'), currentLocationGcj02: controller.mates[0]?.position }],
  };
  await vi.advanceTimersByTimeAsync(180_000);
  await controller.loadCurrentTeam();
  await vi.advanceTimersByTimeAsync(0);
  // 180,000 ms since ann's move are 3 minutes, although a list has been loaded in between.
  expect(readMinutes()).toEqual([3]);
  // Now the list has ann back at `place`, which differs from her last move, so the count starts
  // again at 0.
  backend.answers.ListMembers = { members: [member('ann')] };
  await vi.advanceTimersByTimeAsync(2000);
  await controller.loadCurrentTeam();
  await vi.advanceTimersByTimeAsync(0);
  expect(readMinutes()).toEqual([0]);
});

test.each([
  ['another route', team.id, 'lake', ['ann已将共享切换为'], 'lake'],
  ['the route that is shown', team.id, 'hill', [], 'hill'],
  ['a route of another team', 'other', 'lake', [], 'hill'],
])('handles a member who chooses %s', async (_, teamId, routeId, told, shownId) => {
  await connect();
  expect(usedRoute.getValue()?.id).toBe('hill');
  // The backend names the new route in all three rows. In the last one a map still on hill thus
  // shows that the foreign event didn't make the controller take over the team's route.
  backend.answers.GetCurrentTeam = { currentTeam: { ...team, currentRouteId: routeId } };
  live.teamRoute.setValue({ teamId, userId: 'ann', event: { routeId } });
  await settle();
  expect(vi.mocked(showConfirmDialog).mock.calls.map(([title]) => title)).toEqual(told);
  expect(usedRoute.getValue()?.id).toBe(shownId);
});

test('asks once about the maps of a route, also when the team loads again meanwhile', async () => {
  let answer = () => {};
  // Holds the question about the maps open, so that the second load falls into the time when the
  // user hasn't answered yet.
  vi.mocked(keepRouteMaps).mockReturnValueOnce(new Promise<void>((resolve) => (answer = resolve)));
  await connect();
  await controller.loadCurrentTeam();
  // The route waits for the answer before it goes on the map.
  expect(usedRoute.getValue()).toBeUndefined();
  answer();
  await settle();
  expect(usedRoute.getValue()?.id).toBe('hill');
  expect(keepRouteMaps).toHaveBeenCalledOnce();
});

test("keeps the user's own choice of a route until the team changes its route", async () => {
  await connect();
  // Removing the route is a choice as well, and a reload with an unchanged team route must not
  // undo it.
  usedRoute.setValue(undefined);
  await controller.loadCurrentTeam();
  expect(usedRoute.getValue()).toBeUndefined();
  teamRouteId = 'lake';
  await controller.loadCurrentTeam();
  expect(usedRoute.getValue()?.id).toBe('lake');
});

const choose = (id: string) =>
  usedRoute.setValue({ id, title: '', lengthMetres: 0, track: [], points: [], intelligence: [] });

test('leaves the route of a team that the user has made, after another choice', async () => {
  // The route is in use before the team exists, as when a user starts a team with it. It then
  // counts as taken over, so reloading the team doesn't bring it back after the choice of lake.
  choose('hill');
  currentTeam.setValue(team as Team);
  await settle();
  choose('lake');
  await controller.loadCurrentTeam();
  expect(usedRoute.getValue()?.id).toBe('lake');
});

test('clears the team when the backend answers that there is none', async () => {
  await connect();
  expect(live.teamTopic.getValue()).toBe('topic');
  backend.answers.GetCurrentTeam = {};
  await controller.loadCurrentTeam();
  expect([live.teamTopic.getValue(), currentTeam.getValue()]).toEqual(['', undefined]);
  expect(controller.mates).toEqual([]);
});

/** The backend answers only when the returned function is called. */
function delay(method: string): (answer: unknown) => void {
  let answerLate = (_: unknown) => {};
  // Only requests made before the answer is replaced wait for this promise. The executor runs at
  // once, so `answerLate` is the real resolver by the time it is returned.
  backend.answers[method] = new Promise((resolve) => {
    answerLate = resolve;
  });
  return answerLate;
}

test('an older list of members never replaces a newer one', async () => {
  await connect();
  const answerLate = delay('ListMembers');
  live.teamMembers.setValue({});
  // Gives the rate-limited request time to go out. It must be pending before the answer is
  // replaced, or there would be no older list to arrive late.
  await vi.advanceTimersByTimeAsync(2100);
  backend.answers.ListMembers = { members: ['me', 'ann', 'ben'].map(member), nextCursor: '' };
  live.teamMembers.setValue({});
  await vi.advanceTimersByTimeAsync(2100);
  const listMates = () => controller.mates.map(({ profile }) => profile.id);
  expect(listMates()).toEqual(['ann', 'ben']);
  // The first request is answered last, without ben, and has to be dropped.
  answerLate({ members: ['me', 'ann'].map(member), nextCursor: '' });
  await settle();
  expect(listMates()).toEqual(['ann', 'ben']);
});

test('an answer from before the first invitation does not end the new team', async () => {
  const answerLate = delay('GetCurrentTeam');
  await connect();
  currentTeam.setValue(team as unknown as Team);
  await settle();
  // The request was sent when there was no team, so its empty answer says nothing about the one
  // set since.
  answerLate({});
  await settle();
  expect(currentTeam.getValue()?.id).toBe('team');
  expect(live.teamTopic.getValue()).toBe('topic');
});

test('keeps a route that the user has chosen while the one of the team was loading', async () => {
  const answerLate = delay('GetRoute');
  await connect();
  usedRoute.setValue({ id: 'own choice', track: [] } as never);
  answerLate(route);
  await settle();
  expect(usedRoute.getValue()?.id).toBe('own choice');
});

test('a member who has left disappears at once, whatever an older list says', async () => {
  await connect();
  const answerLate = delay('ListMembers');
  // Ben is unknown, so his move requests a list, which is then held back until after ann has left.
  moveMember('ben');
  await vi.advanceTimersByTimeAsync(2100);
  live.teamMembers.setValue({ teamId: team.id, userId: 'ann', type: Type.JOIN });
  // Joining and leaving come through the same notifier; only the type tells them apart.
  expect(controller.mates).toHaveLength(1);
  live.teamMembers.setValue({ teamId: team.id, userId: 'ann', type: Type.LEAVE });
  expect(controller.mates).toEqual([]);
  // This list was requested while ann was still a member and must not bring her back.
  answerLate({ members: ['me', 'ann'].map(member), nextCursor: '' });
  await settle();
  expect(controller.mates).toEqual([]);
});

test('a member who left while the phone was offline disappears, also if the first list gets lost', async () => {
  await connect();
  await settle();
  expect(controller.mates).toHaveLength(1);
  live.isConnected.setValue(false);
  // Fails once and puts the good list in its own place, so only a retry can find out that ann is
  // gone.
  backend.answers.ListMembers = () => {
    backend.answers.ListMembers = { members: [member('me')], nextCursor: '' };
    return Promise.reject(new Error('lost'));
  };
  await connect();
  await vi.advanceTimersByTimeAsync(5000);
  expect(controller.mates).toEqual([]);
});

test('ends the team when the user leaves it on another phone', async () => {
  await connect();
  backend.answers.GetCurrentTeam = {};
  // An event about the user's own ID makes the controller ask for the team again, and the empty
  // answer ends it.
  live.teamMembers.setValue({ teamId: team.id, userId: 'me' });
  await settle();
  expect(currentTeam.getValue()).toBeUndefined();
});

test('keeps the next choice of a user whose route a member has chosen, too', async () => {
  await connect();
  choose('lake');
  // The team moves to the route that the user already has. That must count as taken over, or the
  // reload below would replace peak with lake.
  switchRoute('lake');
  await settle();
  choose('peak');
  await controller.loadCurrentTeam();
  expect(usedRoute.getValue()?.id).toBe('peak');
});

test('drops an answer from before a switch back to the shown route', async () => {
  await connect();
  const lake = { currentTeam: { ...team, currentRouteId: 'lake' } };
  const answerLate = delay('GetCurrentTeam');
  // Not awaited, because its answer is held back until after the switch.
  void controller.loadCurrentTeam();
  backend.answers.GetCurrentTeam = { currentTeam: team };
  switchRoute('hill');
  answerLate(lake);
  await settle();
  expect(usedRoute.getValue()?.id).toBe('hill');
});

test('tells each of two quick switches before the map shows the last route', async () => {
  await connect();
  const shownIds: (string | undefined)[] = [];
  const note = async () => {
    shownIds.push(usedRoute.getValue()?.id);
    return 'right' as const;
  };
  vi.mocked(showConfirmDialog)
    .mockImplementationOnce(() => {
      // The second switch arrives while the first dialog is open. Both dialogs note hill, so the
      // map waits until all switches have been told, and lake never gets onto it.
      switchRoute('peak');
      return note();
    })
    .mockImplementationOnce(note);
  switchRoute('lake');
  await settle();
  expect(shownIds).toEqual(['hill', 'hill']);
  expect(usedRoute.getValue()?.id).toBe('peak');
});

test('shows the route of which the user was told, also if the first answer gets lost', async () => {
  await connect();
  // The team request fails each time here, so the new route has to come from the event itself.
  backend.answers.GetCurrentTeam = () => Promise.reject(new Error('lost'));
  switchRoute('lake');
  await vi.advanceTimersByTimeAsync(2000);
  expect(usedRoute.getValue()?.id).toBe('lake');
});

test('shows a route that is shared again after an own choice, also if it fails to load at first', async () => {
  await connect();
  choose('lake');
  vi.mocked(showConfirmDialog).mockImplementationOnce(async () => {
    // The route loads well enough for the dialog but fails once the user has read it, and lake
    // stays on the map meanwhile.
    backend.answers.GetRoute = () => Promise.reject(new Error('lost'));
    return 'right';
  });
  switchRoute('hill');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(usedRoute.getValue()?.id).toBe('lake');
  backend.answers.GetRoute = route;
  // The shared route is still owed to the map after a minute of failures, so the next load of the
  // team puts it there, over the user's own choice.
  await controller.loadCurrentTeam();
  expect(usedRoute.getValue()?.id).toBe('hill');
});

test('tells a switch that arrives together with one to the shown route', async () => {
  await connect();
  // This event names the route already on the map and needs no dialog, but it must not swallow the
  // one right after it.
  switchRoute('hill');
  switchRoute('lake');
  await settle();
  expect(showConfirmDialog).toHaveBeenCalledOnce();
});

test('tells a switch before the map shows its route, also if the team knows of it earlier', async () => {
  await connect();
  const answerLate = delay('GetRoute');
  teamRouteId = 'lake';
  // The team's new route is found by a reload before any event tells of it, and its loading is
  // held up until the event is there.
  void controller.loadCurrentTeam();
  await settle();
  let shownId: string | undefined;
  vi.mocked(showConfirmDialog).mockImplementationOnce(async () => {
    await controller.loadCurrentTeam();
    // Read inside the dialog after yet another reload: even then the map keeps hill until the user
    // has read of the switch.
    shownId = usedRoute.getValue()?.id;
    return 'right';
  });
  switchRoute('lake');
  answerLate(route);
  await settle();
  expect([shownId, usedRoute.getValue()?.id]).toEqual(['hill', 'lake']);
});

test('tells that the shown route is back, if the user has just read of another one', async () => {
  await connect();
  vi.mocked(showConfirmDialog).mockImplementationOnce(async () => {
    // The user is just reading about lake, so the return to hill is news and needs a second
    // dialog, though the map never left hill.
    switchRoute('hill');
    return 'right';
  });
  switchRoute('lake');
  await settle();
  expect(showConfirmDialog).toHaveBeenCalledTimes(2);
  expect(usedRoute.getValue()?.id).toBe('hill');
});

test('tells a route once if two members switch to it', async () => {
  await connect();
  vi.mocked(showConfirmDialog).mockImplementationOnce(async () => {
    switchRoute('lake');
    return 'right';
  });
  switchRoute('lake');
  await settle();
  expect(showConfirmDialog).toHaveBeenCalledOnce();
});

test.each([
  ['told', 0],
  ['put on the map', 13_000],
])('tells the next switch soon, while the route before it fails to be %s', async (_, waitMs) => {
  await connect();
  // Only lake fails to load, and without its data it isn't told. The one dialog expected is
  // therefore that of peak, which must not wait for lake's retries to end.
  backend.answers.GetRoute = ({ id }: Call['request']) =>
    id === 'lake' ? Promise.reject(new Error('lost')) : route;
  switchRoute('lake');
  await vi.advanceTimersByTimeAsync(waitMs);
  switchRoute('peak');
  await vi.advanceTimersByTimeAsync(2000);
  expect(showConfirmDialog).toHaveBeenCalledOnce();
});

test('tells nothing of a switch there and back before the user has read of it', async () => {
  await connect();
  switchRoute('lake');
  // Follows before any dialog has opened, so for the user nothing has changed. Once lake has been
  // read of, the return is told instead.
  switchRoute('hill');
  await settle();
  expect(showConfirmDialog).not.toHaveBeenCalled();
  expect(usedRoute.getValue()?.id).toBe('hill');
});

test('tells only the last of the switches that were made while the app was hidden', async () => {
  await connect();
  let showApp = () => {};
  // Holds back just the first wait for the foreground, until showApp is called.
  vi.mocked(waitForForeground).mockReturnValueOnce(
    new Promise((resolve) => {
      showApp = resolve;
    }),
  );
  switchRoute('lake');
  await settle();
  switchRoute('peak');
  await settle();
  expect(showConfirmDialog).not.toHaveBeenCalled();
  showApp();
  await settle();
  // Lake is skipped, as peak had replaced it before the user could see anything.
  expect(showConfirmDialog).toHaveBeenCalledOnce();
});

test('tells the next switch soon, also when the team never loads', async () => {
  await connect();
  backend.answers.GetCurrentTeam = () => Promise.reject(new Error('lost'));
  switchRoute('lake');
  await settle();
  switchRoute('peak');
  await vi.advanceTimersByTimeAsync(2000);
  // Each switch gets its dialog within two seconds, though no reload of the team ever succeeds.
  expect(showConfirmDialog).toHaveBeenCalledTimes(2);
});
