/*
 * Runs the app's own live sessions, and bare MQTT clients where a session wouldn't misbehave,
 * against a `LiveService` on a local server. `openPhone` builds a session around values that the
 * test sets by hand; results are read from the session, or from `positionsOf(database)` for the
 * server's view. Since everything travels over real sockets, tests poll with `expectSoon` before
 * they check what follows from it. The database lives through all tests, while phones and proxies
 * are mostly ended after each one through `ends`.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { connect } from 'mqtt';
import type { Packet } from 'mqtt-packet';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { locationTracker } from '#/platform/location/locationTracker';
import { createEmptyTrackPoint, type TrackPoint } from '#/platform/location/trackPoint';
import { ValueNotifier } from '#/services/notifier';
import { TogetherLiveSession } from '#/together/live/shared/TogetherLiveSession';
import type { WorkoutWatch } from '#/together/recording/shared/workoutWatch';
import { openTestProxy } from '../chat/testProxy.ts';
import { Misbehaviour } from '../misbehaviour.ts';
import { openDatabase } from '../records.ts';
import { positionsOf } from '../rules/positions.ts';
import { foundTeam, joinTeam, topicOfTeam } from '../rules/teams.ts';
import { createWorld, type WorldDatabase } from '../world/index.ts';
import { createPeople } from '../world/people.ts';
import { BrokerLink } from './BrokerLink.ts';
import { tellTeam, tellWorkout } from './events.ts';
import { LiveService } from './index.ts';

/**
 * `vi.mock` is moved above the imports, so its factory can only use a variable that is hoisted as
 * well.
 */
const log = vi.hoisted(() => [] as string[]);
// The log lines land in an array, where later tests count connection attempts and look for leaked
// tokens.
vi.mock('#/platform/files/fileLogger', () => ({
  formatLogDate: () => 'today',
  openFileLogger: () => ({ write: (line: string) => log.push(line) }),
}));

let folder: string;
let database: WorldDatabase;
let server: Server;
let url: string;
let live: LiveService;
const misbehaviour = new Misbehaviour();
/**
 * Clean-up steps of the running test. They run in the order in which they were added.
 */
const ends: (() => void)[] = [];

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'peltra-live-'));
  database = openDatabase(folder, createWorld);
  live = new LiveService(database, misbehaviour);
  server = createServer().on('upgrade', (...call) => live.connect(...call));
  // Port 0 lets the system choose a free one, which is read from `address()` below.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterEach(() => {
  vi.useRealTimers();
  misbehaviour.reset();
  // `splice(0)` empties the list while handing it over, so no step runs again after the next test.
  for (const end of ends.splice(0)) end();
});

afterAll(async () => {
  // The links must go first, because `server.close` calls back only when its connections have
  // ended.
  live.stop();
  await new Promise((resolve) => server.close(resolve));
  rmSync(folder, { recursive: true });
});

const [ann = '', ben = '', _cleo = ''] = createPeople().map(({ id }) => id);

/**
 * Only the first `http` is replaced, which turns the scheme into `ws`.
 */
const liveUrlOf = (address: string) => `${address.replace('http', 'ws')}/mqtt/zadad`;

/**
 * The token follows from the person, so logging in twice gives the same one. Tests can thus name
 * another person's token, or get hold of a phone's own.
 */
const logIn = (personId: string) => {
  const id = `secret of ${personId}`;
  return database.sessions.put({ id, personId, chatSignature: '' }).id;
};

/** `north` is in hundredths of a degree from the lake. */
const pointAt = (north: number, time = new Date()): TrackPoint => ({
  ...createEmptyTrackPoint(time),
  longitude: 120.14,
  latitude: 30.25 + north / 100,
  speed: 1.5,
  accuracy: 5,
});

/** A store that all tabs of a browser share. */
function createBox() {
  // Each box starts empty. Two phones with the same box act like one app before and after a
  // restart.
  const values = new Map<string, unknown>();
  return {
    putKeyValue: async (key: string, value: unknown) => void values.set(key, value),
    readKeyValueBool: async (key: string) => values.get(key) as boolean | undefined,
  };
}

/**
 * The phone logs in and starts to connect, but the function doesn't wait for that; callers must
 * poll before they rely on the connection. It begins outside a workout, at the lake unless `north`
 * says otherwise.
 */
function openPhone(personId: string, { address = url, box = createBox(), north = 0 } = {}) {
  const status = new ValueNotifier<ReturnType<WorkoutWatch['status']['getValue']>>('none');
  const position = new ValueNotifier(pointAt(north));
  const activity = { id: `workout-of-${personId}` };
  const currentActivity = new ValueNotifier(activity) as unknown as WorkoutWatch['currentActivity'];
  const session = new TogetherLiveSession(
    { status, position, currentActivity },
    { url: liveUrlOf(address), userId: personId, token: logIn(personId), box },
  );
  ends.push(() => session.leave());
  void session.open();
  return {
    session,
    status,
    walkTo: (place: number, time?: Date) => position.setValue(pointAt(place, time)),
    isConnected: () => session.isConnected.getValue(),
    listNearby: () =>
      session.nearbyUsers.getValue()?.nearbyUsers.map(({ profile }) => profile?.id ?? ''),
  };
}

/** Updates come once a second, and later on a busy machine. */
const expectSoon = <T>(read: () => T) => expect.poll(read, { timeout: 15_000 });

/**
 * Asks the server's side, so it turns true only after the position has made the whole way.
 */
const isPlaced = (personId: string) => positionsOf(database).find(personId) !== undefined;

test('strangers see each other only while both are in a workout', async () => {
  const first = openPhone(ann);
  const second = openPhone(ben, { north: 1 });
  await expectSoon(() => [isPlaced(ann), isPlaced(ben)]).toEqual([true, true]);
  first.status.setValue('readying');
  // An empty list differs from undefined: a round has reached the phone, and Ben wasn't in it
  // because he is in no workout yet.
  await expectSoon(first.listNearby).toEqual([]);
  second.status.setValue('ongoing');
  await expectSoon(first.listNearby).toEqual([ben]);
  await expectSoon(second.listNearby).toEqual([ann]);
  const { profile, record } = first.session.nearbyUsers.getValue()?.nearbyUsers[0] ?? {};
  // The stored avatar is a path; the phone must get a full URL at this server.
  expect(profile?.avatarUrl).toMatch(url);
  expect(record?.speedMetersPerSecond).toBe(1.5);

  second.status.setValue('none');
  // No polling here: the phone drops its own list at once, whereas the other one has to wait for
  // the next round.
  expect(second.listNearby()).toBeUndefined();
  await expectSoon(first.listNearby).toEqual([]);
});

test('a person who stops sharing disappears, also after a restart of the app', async () => {
  const box = createBox();
  const first = openPhone(ann, { box });
  await expectSoon(() => isPlaced(ann)).toBe(true);
  // NaN carries through to the latitude and stands for a lost position, which must take the person
  // off the map.
  first.walkTo(Number.NaN);
  await expectSoon(() => isPlaced(ann)).toBe(false);
  first.walkTo(0);
  await expectSoon(() => isPlaced(ann)).toBe(true);
  first.session.setSharing(false);
  await expectSoon(() => isPlaced(ann)).toBe(false);
  first.session.leave();

  const next = openPhone(ann, { box });
  await expectSoon(next.isConnected).toBe(true);
  next.walkTo(2);
  next.status.setValue('ongoing');
  // The list shows that the server has answered the new workout, so the missing position below
  // isn't just a connection that is still starting.
  await expectSoon(next.listNearby).toEqual([]);
  expect([next.session.isSharing.getValue(), isPlaced(ann)]).toEqual([false, false]);
  next.session.setSharing(true);
  await expectSoon(() => isPlaced(ann)).toBe(true);
});

test('a resting person stays on the map, unless they hide or may have moved on', async () => {
  const { session, walkTo } = openPhone(ann);
  // Five minutes back, so that even minute 4 lies in the past. The server caps times at its own
  // clock, which would otherwise change the expected values.
  const start = Date.now() - 300_000;
  const timeAt = (minute: number) => new Date(start + minute * 60_000);
  const readTime = () => positionsOf(database).find(ann)?.time;
  // Feeds the tracker directly and leaves the phone's `position` value alone. Unless `fix` says
  // otherwise, the person is at rest.
  const receive = (minute: number, fix: Partial<TrackPoint> = {}) =>
    locationTracker.points.emit({ ...pointAt(0, timeAt(minute)), speed: 0, ...fix });
  walkTo(0, timeAt(0));
  await expectSoon(readTime).toBe(start);
  // Neither fix from minute 3 may count: the first one is moving, and the second has an accuracy
  // of 1500 instead of 5. The resting fix from minute 2 is the one that refreshes the time.
  receive(3, { speed: 1 });
  receive(3, { accuracy: 1500 });
  receive(2);
  await expectSoon(readTime).toBe(timeAt(2).getTime());
  session.setSharing(false);
  // A resting fix must not bring back somebody who has just hidden.
  receive(4);
  await expectSoon(readTime).toBeUndefined();
});

test('a team gets the positions of its members, and hears when one hides', async () => {
  const team = foundTeam(database, ann, 'route', '一队');
  joinTeam(database, ben, team.id);
  const first = openPhone(ann);
  const second = openPhone(ben);
  first.session.teamTopic.setValue(topicOfTeam(team));
  await expectSoon(() => [first.isConnected(), second.isConnected()]).toEqual([true, true]);
  const readMember = () => first.session.teamLocation.getValue();
  // Each poll moves Ben again. A single step could be sent before Ann's phone has subscribed to
  // the team's topic, and would then be missed.
  const walk = () => {
    second.walkTo(Math.random());
    return readMember()?.userId;
  };
  await expectSoon(walk).toBe(ben);
  expect(readMember()?.record?.locationWgs84).toBeDefined();
  second.session.setSharing(false);
  // The event about Ben still arrives, only without a record.
  await expectSoon(() => readMember()?.record).toBeUndefined();

  const tell = (choice: Parameters<typeof tellTeam>[3]) => tellTeam(database, team, ben, choice);
  tell({ case: 'routeUpdated', value: { routeId: 'other' } });
  tell({ case: 'teamMemberUpdated', value: {} });
  tell({ case: 'teamMemberActivitySummaryUpdated', value: { stepCount: 7 } });
  const about = { teamId: team.id, userId: ben };
  // Waits for the event that was sent last. The earlier two came over the same connection before
  // it, so they can be checked without polling.
  await expectSoon(() => first.session.teamSummary.getValue()?.summary.stepCount).toBe(7);
  expect(first.session.teamMembers.getValue()).toMatchObject(about);
  expect(first.session.teamRoute.getValue()).toMatchObject({
    ...about,
    event: { routeId: 'other' },
  });
});

test('a phone in a workout hears of all finds nearby', async () => {
  const { session, status, listNearby } = openPhone(ann);
  const found: string[] = [];
  session.attachablePoints.listen((point) => found.push(point.choice.case ?? ''));
  status.setValue('ongoing');
  // `tellWorkout` does nothing for a person without a workout, so the server must know of it
  // first.
  await expectSoon(listNearby).toEqual([]);
  const points = [
    { choice: { case: 'petRefreshPoint' as const, value: {} } },
    { choice: { case: 'chest' as const, value: {} } },
  ];
  // Both points travel in one event, and the listener must get each of them, not just the last.
  tellWorkout(database, ann, { case: 'attachablePoints', value: { points } });
  await expectSoon(() => found).toEqual(['petRefreshPoint', 'chest']);
});

test('each new workout hears of all finds again', async () => {
  // The shared service has no finds, so this test runs a second one on the same database with them
  // switched on.
  const rich = new LiveService(database, misbehaviour, undefined, true);
  const ground = createServer().on('upgrade', (...call) => rich.connect(...call));
  await new Promise<void>((resolve) => ground.listen(0, '127.0.0.1', resolve));
  ends.push(() => {
    rich.stop();
    ground.close();
  });
  const address = `http://127.0.0.1:${(ground.address() as AddressInfo).port}`;
  const { session, status, isConnected } = openPhone(ann, { address, north: 1 });
  const found: (string | undefined)[] = [];
  session.attachablePoints.listen(({ choice }) => found.push(choice.value?.id));
  await expectSoon(isConnected).toBe(true);
  status.setValue('ongoing');
  await expectSoon(() => found.length).toBeGreaterThan(0);
  // Takes the first id and empties the list, so that a match at the end can only come from a new
  // event.
  const [nearest] = found.splice(0);
  status.setValue('none');
  // The server forgets what the phone knows when it sees the workout end. Without this wait, the
  // next change could come before that.
  await expectSoon(() => positionsOf(database).findWorkout(ann)).toBeUndefined();
  status.setValue('ongoing');
  await expectSoon(() => found).toContain(nearest);
});

// In MQTT 5, 0x86 means a bad user name or password and 0x85 an invalid client identifier. The old
// protocol has no expected code; there it is enough that the phone isn't welcomed.
test.each([
  ['a wrong token', { username: ann, password: 'guessed' }, 0x86],
  ["another person's token", { username: ann, password: `secret of ${ben}` }, 0x86],
  ['no token', { username: ann }, 0x86],
  [
    "another person's client id",
    { username: ann, password: `secret of ${ann}`, clientId: `client-id-${ben}` },
    0x85,
  ],
  [
    'an old protocol',
    { username: ann, password: `secret of ${ann}`, protocolVersion: 4 as const },
    undefined,
  ],
])('refuses a connection with %s', async (_, options, code) => {
  // Both sessions exist, so the foreign token and client id are refused for not matching, not for
  // being unknown.
  logIn(ann);
  logIn(ben);
  const client = connect(liveUrlOf(url), {
    clientId: `client-id-${ann}`,
    protocolVersion: 5,
    keepalive: 0,
    reconnectPeriod: 0,
    ...options,
  });
  ends.push(() => client.end(true));
  // The first event settles the promise and later ones change nothing, so an error code isn't
  // overwritten by the close that follows.
  const answer = await new Promise((resolve) => {
    client.on('connect', () => resolve('welcome'));
    client.on('error', (error) => resolve((error as { code?: number }).code));
    client.on('close', () => resolve('closed'));
  });
  if (code) expect(answer).toBe(code);
  else expect(answer).not.toBe('welcome');
});

test('people can only subscribe and publish to their own topics', async () => {
  const team = foundTeam(database, ben, 'route', '二队');
  const other = openPhone(ben);
  other.status.setValue('ongoing');
  // An id that nobody uses is open to everyone, so Ben's workout must be known before Ann can be
  // refused.
  await expectSoon(() => positionsOf(database).findWorkout(ben)).toBeDefined();
  const client = connect(liveUrlOf(url), {
    clientId: `client-id-${ann}`,
    protocolVersion: 5,
    username: ann,
    password: logIn(ann),
    keepalive: 0,
    reconnectPeriod: 0,
  });
  ends.push(() => client.end(true));
  const listen = (topic: string) =>
    client.subscribeAsync(topic).then(
      () => true,
      () => false,
    );
  // `of-my-own` has 9 characters, just above the minimum of 8 for a workout id, and no one else
  // uses it.
  const allowed = {
    [`downlink/together/user/${ann}/nearby`]: true,
    'downlink/together/activity/of-my-own/events': true,
    [`downlink/together/user/${ben}/nearby`]: false,
    [`downlink/together/activity/workout-of-${ben}/events`]: false,
    [topicOfTeam(team)]: false,
    [`uplink/common/user/${ben}/location/update`]: false,
    'downlink/together/user/+/nearby': false,
    'downlink/#': false,
    '#': false,
  };
  for (const [topic, isAllowed] of Object.entries(allowed)) {
    // The topic is part of both values so that a failure names it.
    expect([topic, await listen(topic)]).toEqual([topic, isAllowed]);
  }
  joinTeam(database, ann, team.id);
  // The same topic was refused a moment ago. Membership is looked up at each subscription, so no
  // new connection is needed.
  expect(await listen(topicOfTeam(team))).toBe(true);

  const before = positionsOf(database).find(ben);
  // With QoS 2 the client waits for the broker's answer. With QoS 0 the promise would resolve
  // without one, and a refusal would go unnoticed.
  const write = client.publishAsync(`uplink/common/user/${ben}/location/update`, '', { qos: 2 });
  await expect(write).rejects.toThrow();
  // `toBe` compares identity, so it would also notice a position that was replaced by an equal
  // one.
  expect(positionsOf(database).find(ben)).toBe(before);
});

test('a log-out ends the link and removes the person from the map', async () => {
  const phone = openPhone(ann);
  await expectSoon(() => isPlaced(ann)).toBe(true);
  // `logIn` returns the token that the phone already uses, so this ends the phone's own session.
  database.sessions.remove(logIn(ann));
  live.disconnectLoggedOut();
  // The map changes within the call, while the phone learns of the cut only over the socket.
  expect(isPlaced(ann)).toBe(false);
  await expectSoon(phone.isConnected).toBe(false);
  // Each token contains this word, so any token in the log would show up, including those from
  // earlier tests.
  expect(log.join('\n')).not.toContain('secret');
});

test('reconnects with all topics after a failed start, a cut and a silent connection', async () => {
  // Only intervals are fake. Timeouts, such as the throttles of the server, keep running.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  misbehaviour.add({ method: 'mqtt', unreachable: true });
  const line = await openTestProxy(url);
  ends.push(() => line.close());
  const phone = openPhone(ann, { address: line.url });
  phone.status.setValue('ongoing');
  const countTries = () => log.filter((entry) => entry === 'connect').length;
  // Earlier tests have logged attempts as well, so only the difference counts.
  const triesBefore = countTries();
  await expectSoon(() => countTries() - triesBefore).toBeGreaterThan(1);
  misbehaviour.reset();
  // The server derives the workout from the subscribed topics, so this also proves that the phone
  // has subscribed again.
  const isHeard = () => positionsOf(database).findWorkout(ann) !== undefined;
  await expectSoon(isHeard).toBe(true);

  line.cut();
  await expectSoon(phone.isConnected).toBe(false);
  await expectSoon(isHeard).toBe(true);

  await expectSoon(phone.isConnected).toBe(true);
  line.setSilent(true);
  // The silent line stays open, so no close event comes; the phone has to notice the missing
  // answers within these 9 seconds.
  vi.advanceTimersByTime(9000);
  await expectSoon(phone.isConnected).toBe(false);
  line.setSilent(false);
  await expectSoon(phone.isConnected).toBe(true);
});

test('strangers disappear from the map after a minute without a connection', async () => {
  const line = await openTestProxy(url);
  const phone = openPhone(ann, { address: line.url });
  phone.status.setValue('ongoing');
  await expectSoon(phone.listNearby).toEqual([]);
  // Timeouts become fake only after the phone has connected, but before the line closes, so that
  // the countdown started by the loss is under control.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  line.close();
  await expectSoon(phone.isConnected).toBe(false);
  vi.advanceTimersByTime(50_000);
  expect(phone.listNearby()).toEqual([]);
  // 50 and 10 seconds make the full minute. The check in between shows that the list isn't dropped
  // early.
  vi.advanceTimersByTime(10_000);
  expect(phone.listNearby()).toBeUndefined();
});

test('keeps a quiet connection that answers pings', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  // The cast reaches a method that the class doesn't expose. The spy still calls the real one, so
  // pings are answered.
  const send = vi.spyOn(BrokerLink.prototype as unknown as { send(packet: Packet): void }, 'send');
  const countPongs = () => send.mock.calls.filter(([{ cmd }]) => cmd === 'pingresp').length;
  const phone = openPhone(ann);
  await expectSoon(phone.isConnected).toBe(true);
  // Subscribed after the connection is up, so only a later loss or reconnection would be counted.
  const changes = vi.fn();
  phone.session.isConnected.subscribe(changes);
  for (let beat = 1; beat <= 5; beat++) {
    vi.advanceTimersByTime(3000);
    // Each ping must be answered before time moves on. Five beats in one jump would leave no time
    // for answers, and the line would look silent.
    await expectSoon(countPongs).toBe(beat);
  }
  expect(changes).not.toHaveBeenCalled();
});

test('a second phone takes over the link, until the first one is used again', async () => {
  const first = openPhone(ann);
  first.status.setValue('ongoing');
  const isInWorkout = () => positionsOf(database).findWorkout(ann) !== undefined;
  await expectSoon(isInWorkout).toBe(true);
  const second = openPhone(ann);
  await expectSoon(second.isConnected).toBe(true);
  await expectSoon(first.isConnected).toBe(false);
  // The workout belonged to the first phone's subscription; the second phone has none, so the
  // takeover ends it.
  expect(isInWorkout()).toBe(false);
  const changes = vi.fn();
  second.session.isConnected.subscribe(changes);
  second.walkTo(3);
  // 30.25 + 3 / 100 is 30.28. Three digits allow a difference of 0.0005.
  await expectSoon(() => positionsOf(database).find(ann)?.at[1]).toBeCloseTo(30.28, 3);
  // The replaced phone must not reconnect by itself, or the two would keep throwing each other
  // out.
  expect([first.isConnected(), changes.mock.calls.length]).toEqual([false, 0]);

  // Opening the first phone again takes the link back. Its status is still 'ongoing', so its
  // workout returns with it.
  void first.session.open();
  await expectSoon(isInWorkout).toBe(true);
  await expectSoon(second.isConnected).toBe(false);
});
