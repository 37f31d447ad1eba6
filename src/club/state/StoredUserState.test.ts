/*
 * Tests the state of a user's clubs against a simulated backend and real stores on an in-memory
 * IndexedDB, which the first import installs before the stores are used. A stub for `fetch`
 * answers from the variables below, so a test changes `clubs` to change the backend. Most of the
 * tests compare the stored club id, the request header and the observable state, which must name
 * the same club.
 */
import 'fake-indexeddb/auto';
import { create, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ListStuffClubsResponseSchema, StuffClubSchema } from '#/proto/gen/peltra/club_stuff_pb';
import { GetStatusResponseSchema, SubscriptionStatus } from '#/proto/gen/subscription_pb';
import { tellChange } from '#/services/changes';
import { StoredUserState } from './StoredUserState';

/**
 * The two roles differ so that a test can tell a choice by role from a choice by position.
 */
const own = { clubId: 'own', name: '自己的', role: ClubStuffRole.BOSS };
const helped = { clubId: 'helped', name: '帮忙的', role: ClubStuffRole.MANAGER };

/** The backend's list of clubs; `undefined` while it is unreachable. */
let clubs: MessageInitShape<typeof StuffClubSchema>[] | undefined;
/**
 * The club header of each status request, or null if it was missing.
 */
let statusCalls: (string | null)[];
/**
 * Grows before each test and gives it a token and a key-value box of its own, so nothing stored by
 * one test reaches the next.
 */
let persons = 0;

beforeEach(async () => {
  // The user's own club comes second, so starting with it can't be the result of taking the first
  // in the list.
  clubs = [helped, own];
  statusCalls = [];
  vi.stubGlobal('fetch', async (url: string, { headers }: RequestInit) => {
    if (url.endsWith('/ListStuffClubs') && clubs) {
      const answer = create(ListStuffClubsResponseSchema, { stuffClubs: clubs });
      return new Response(toBinary(ListStuffClubsResponseSchema, answer) as BodyInit);
    }
    if (url.endsWith('/GetStatus')) {
      statusCalls.push(new Headers(headers).get('X-PELTRA-CLUB-ID'));
      const answer = create(GetStatusResponseSchema, { status: SubscriptionStatus.NONE });
      return new Response(toBinary(GetStatusResponseSchema, answer) as BodyInit);
    }
    // The error that `fetch` gives without a network. It also meets list requests while `clubs` is
    // undefined, and endpoints the stub doesn't know.
    throw new TypeError('Failed to fetch');
  });
  requestContext.initRequestContext('http://peltra.test/api/');
  persons += 1;
  requestContext.setApiToken(`token ${persons}`);
  await userKeyValueCache.openKeyValueBox(`person ${persons}`);
});

afterEach(() => {
  vi.unstubAllGlobals();
});

/** Simulates a start of the app with the existing stores. */
async function start(): Promise<StoredUserState> {
  // `persons` doesn't change within a test, so a second call creates a new state over the same
  // stored data, like a restart.
  const state = new StoredUserState();
  await state.loadUserStateForUser(`person ${persons}`);
  await state.refreshStaffClubs();
  return state;
}

/** Checks that the store, the request header and the state name the same club, and returns its id. */
async function agreedClub(state: StoredUserState): Promise<string> {
  const stored = await userKeyValueCache.readKeyValueString('current_managed_club');
  const header = requestContext.buildRpcHeaders()['X-PELTRA-CLUB-ID'] ?? '';
  // A missing header or club counts as an empty string, so a user without clubs passes too, as
  // long as all three agree.
  expect([header, state.currentClubId, state.currentClub.getValue()?.clubId ?? '']).toEqual([
    stored,
    stored,
    stored,
  ]);
  return stored;
}

it("starts with the user's own club, and keeps a switch after an offline restart", async () => {
  const state = await start();
  expect(await agreedClub(state)).toBe('own');

  const { state: outcome, data } = await state.switchCurrentClub('helped');
  expect([outcome, data?.name]).toEqual(['success', '帮忙的']);
  expect(await agreedClub(state)).toBe('helped');

  // From here the list can't be loaded, so the restarted state has to find the club in the store.
  clubs = undefined;
  expect(await agreedClub(await start())).toBe('helped');
});

it('ends at the last club after several quick switches', async () => {
  const state = await start();
  // No call waits for the one before it. The refresh in the middle must not bring back an earlier
  // choice, nor may the slower of two switches win.
  await Promise.all([
    state.switchCurrentClub('helped'),
    state.loadManagedClubAndSetHeader({ refresh: true }),
    state.switchCurrentClub('own'),
    state.switchCurrentClub('helped'),
  ]);
  expect(await agreedClub(state)).toBe('helped');
});

it('acts for a new club before the backend lists it, also after a restart', async () => {
  const state = await start();
  // The refresh below now fails, so the new club is known only from `actForNewClub`.
  clubs = undefined;
  await state.actForNewClub(create(StuffClubSchema, { clubId: 'new' }));
  await state.refreshStaffClubs({ refresh: true });
  expect(await agreedClub(state)).toBe('new');
  expect(await agreedClub(await start())).toBe('new');
});

it('stays with a new club when an older list arrives late', async () => {
  const state = await start();
  const founded = create(StuffClubSchema, { clubId: 'new' });
  // Keeps the stub from `beforeEach`, which the new one calls for the real answers.
  const answer = fetch;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // The list is fetched before the club is founded and returned after it, so the refresh
    // receives two clubs although the backend already has three. The check of the length makes
    // this happen only once.
    const list = await answer(url, init);
    if (clubs?.length === 2) {
      clubs = [helped, own, founded];
      await state.actForNewClub(founded);
    }
    return list;
  });
  await state.refreshStaffClubs({ refresh: true });
  expect(await agreedClub(state)).toBe('new');
});

it('shows the new name of a club right after the change', async () => {
  const state = await start();
  clubs = [helped, { ...own, name: '改名了' }];
  tellChange('club', 'own');
  // `tellChange` gives nothing to wait for, so the test polls until the reload has arrived.
  await vi.waitFor(() => expect(state.currentClub.getValue()?.name).toBe('改名了'));
});

it('changes nothing when a switch or a load fails', async () => {
  const state = await start();
  await state.switchCurrentClub('helped');

  // The id is not in the user's list. The switch has to fail with this code and text and leave
  // 'helped' in place.
  expect(await state.switchCurrentClub('foreign')).toMatchObject({
    state: 'failed',
    code: '86504',
    message: '没有找到该俱乐部',
  });
  clubs = undefined;
  // Empties the stored list as well, so that neither the backend nor the store can confirm the
  // current club.
  await userKeyValueCache.putKeyValue('managed_clubs', []);
  await state.loadManagedClubAndSetHeader({ refresh: true });
  expect(await agreedClub(state)).toBe('helped');

  // Even a new state without any list keeps the header and the stored id, though its load doesn't
  // succeed.
  const restarted = await start();
  expect((await restarted.loadManagedClubAndSetHeader()).state).not.toBe('success');
  expect(requestContext.buildRpcHeaders()['X-PELTRA-CLUB-ID']).toBe('helped');
  expect(await userKeyValueCache.readKeyValueString('current_managed_club')).toBe('helped');
});

it('asks again at once after a failure, and never treats it as an empty list', async () => {
  const known = clubs;
  clubs = undefined;
  const state = await start();
  // This failure must not be remembered as an answer: the next call, without `refresh`, has to ask
  // the backend and find both clubs.
  expect((await state.refreshStaffClubs()).state).toBe('failed');
  clubs = known;
  expect((await state.refreshStaffClubs()).data).toHaveLength(2);
});

it('finds a new club on request, also right after the start', async () => {
  const state = await start();
  clubs = [own, helped, { clubId: 'new', role: ClubStuffRole.MANAGER }];
  // `start` has just loaded the list, so only `refresh: true` makes sure that the third club is
  // found.
  expect((await state.refreshStaffClubs({ refresh: true })).data).toHaveLength(3);
});

it('shares one request between concurrent callers', async () => {
  clubs = undefined;
  const state = await start();
  const call = vi.spyOn(globalThis, 'fetch');
  await state.refreshStaffClubs();
  // One refresh may try several times, so its requests are counted instead of assumed. If it takes
  // 3, the two concurrent calls may add only 3 more: 6 in total, not 9.
  const callsForOne = call.mock.calls.length;
  await Promise.all([state.refreshStaffClubs(), state.refreshStaffClubs()]);
  expect(call).toHaveBeenCalledTimes(2 * callsForOne);
});

it('leaves a club when the backend no longer lists it', async () => {
  const before = await start();
  await before.switchCurrentClub('helped');

  // The current club is gone from the list, so the state has to move to the one that is left.
  clubs = [own];
  const state = await start();
  await vi.waitFor(() => expect(state.managedClubs.getValue()).toHaveLength(1));
  expect(await agreedClub(state)).toBe('own');

  // An empty list is a valid answer, unlike a failure: it clears the current club everywhere.
  clubs = [];
  const last = await start();
  await vi.waitFor(() => expect(last.managedClubs.getValue()).toHaveLength(0));
  expect(await agreedClub(last)).toBe('');
});

it('finds the first club, and keeps the one chosen later', async () => {
  clubs = [];
  // The first start finds no club and stores no choice. The next one has to pick a club as if it
  // were the first.
  expect(await agreedClub(await start())).toBe('');

  clubs = [own, helped];
  const state = await start();
  expect(await agreedClub(state)).toBe('own');
  await state.switchCurrentClub('helped');
  await state.refreshStaffClubs();
  expect(await agreedClub(state)).toBe('helped');
});

it('ends a refresh of the messages with its first failure, and retries only the last refresh', async () => {
  const state = await start();
  // Only these two are faked; other timers keep running, so the stores can still finish their
  // work.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const call = vi.spyOn(globalThis, 'fetch');
  const countTries = () =>
    call.mock.calls.filter(([url]) => String(url).endsWith('/ListClubMessageSummary')).length;
  await state.refreshClubMessages();
  await state.refreshClubMessages();
  // Each refresh has made one try and ended with its failure, without waiting for a retry.
  expect(countTries()).toBe(2);
  expect(state.clubMessages.getValue()).toMatchObject({ state: 'failed', code: '86502' });
  await vi.advanceTimersByTimeAsync(2000);
  // After 2000 ms there is one more try, not two: the second refresh has replaced the retry of the
  // first.
  expect(countTries()).toBe(3);
  vi.useRealTimers();
});

it('stops retrying after the log-out', async () => {
  const state = new StoredUserState();
  // Clears the token during the first list request, which then fails. A retry would call this
  // again, so exactly one call shows that the retries have ended.
  const leave = vi.fn(() => requestContext.setApiToken(''));
  vi.stubGlobal('fetch', async (url: string) => {
    if (url.endsWith('/ListStuffClubs')) leave();
    throw new TypeError('Failed to fetch');
  });
  await state.loadUserStateForUser(`person ${persons}`);
  await state.loadManagedClubAndSetHeader();
  expect(leave).toHaveBeenCalledOnce();
});

it('loads the subscription once for each current club', async () => {
  const state = new StoredUserState();
  await state.loadUserStateForUser(`person ${persons}`);
  // These two calls for the same club have to share one status request; the switch then causes the
  // second, sent with the header of the new club.
  await state.getClubSubscriptionStatus();
  await state.hasActiveProfessionalSubscription();
  await state.switchCurrentClub('helped');
  await state.getClubSubscriptionStatus();
  expect(statusCalls).toEqual(['own', 'helped']);
});
