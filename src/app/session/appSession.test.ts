/*
 * Runs the stored session against the app's own stores on an in-memory IndexedDB, while the
 * backend, the toasts and the log-in page are replaced. A test sets the backend's answers by
 * method, calls startApp, logs in through setSession and then ends the session by a log-out, a
 * deactivation, a refused call or another login. The token, the request headers and the stores
 * show what is left afterwards. A second startApp within a test acts as a restart, because the
 * services are new but the stored data stays.
 */
import 'fake-indexeddb/auto';
import { create, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { StoredUserProfile } from '#/app/state/StoredUserProfile';
import { StoredUserState } from '#/club/state/StoredUserState';
import { adClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { requestContext } from '#/data/requestContext';
import { getAuthConfig, getProfileConfig, openConfigDatabase } from '#/data/stores/configDatabase';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { LoginResponseSchema } from '#/proto/gen/peltra/auth_pb';
import { GetClubInfoResponseSchema } from '#/proto/gen/peltra/club_pb';
import { ListStuffClubsResponseSchema } from '#/proto/gen/peltra/club_stuff_pb';
import { AccountService } from '#/services/accountService';
import { clearServices, getService, registerService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { showTextToast } from '#/widgets/toast/toasts';
import { StoredAppSession } from './appSession';
import { forgetFailedDeactivation, wasDeactivationTried } from './sendDeactivation';
import { createSessionExpiredHandler } from './sessionExpiry';

vi.mock('#/widgets/toast/toasts', () => ({ showTextToast: vi.fn() }));

/** The answers of the backend by method. Without an entry, the request fails. */
let answers: Record<string, (token: string) => Response | Promise<Response>>;
const showLoginPage = vi.fn(async () => {});

/** Simulates the start of the app after the stores are open. */
function startApp(): StoredAppSession {
  clearServices();
  const session = new StoredAppSession();
  // The handler gets the same session that is registered below, so a refused request ends the
  // session that the test looks at.
  requestContext.initRequestContext(
    'http://peltra.test/api/',
    createSessionExpiredHandler(session),
  );
  registerService(AppSession, session);
  registerService(AccountService, { showLoginPage } as unknown as AccountService);
  registerService(UserProfileStore, new StoredUserProfile());
  registerService(UserStateService, new StoredUserState());
  return session;
}

function loginResponseOf(id: string) {
  return create(LoginResponseSchema, { profile: { id, nickname: `name of ${id}` } });
}

const clubInfo = toBinary(
  GetClubInfoResponseSchema,
  create(GetClubInfoResponseSchema, { profile: { clubId: 'c1' } }),
) as BodyInit;

function staffOf(...clubIds: string[]): Response {
  const stuffClubs = clubIds.map((clubId) => ({ clubId, role: ClubStuffRole.BOSS }));
  const message = create(ListStuffClubsResponseSchema, { stuffClubs });
  return new Response(toBinary(ListStuffClubsResponseSchema, message) as BodyInit);
}

beforeEach(async () => {
  answers = {};
  vi.clearAllMocks();
  vi.stubGlobal('fetch', async (url: string, { headers }: RequestInit) => {
    // The last part of the address names the method, so a call of Logout looks up
    // `answers.Logout`. The entry receives the token of the request and can thus answer each user
    // differently.
    const method = String(url).split('/').at(-1) ?? '';
    const answer = answers[method];
    // fetch itself rejects with a TypeError when there is no connection, so a method without an
    // entry looks like a backend out of reach.
    if (!answer) throw new TypeError('Failed to fetch');
    return answer(new Headers(headers).get('Authorization') ?? '');
  });
  await openConfigDatabase();
});

afterEach(async () => {
  // Must come before the stubs are removed, since log-out steps added by a test may still send
  // requests.
  await getService(AppSession).clearSession();
  vi.unstubAllGlobals();
});

test('a login survives a restart without a network', async () => {
  await startApp().setSession('t1', loginResponseOf('u1'), { persist: true });

  // No answers are set, so the second start has to rebuild the session from the stores alone. The
  // listener is added before the restoration, because setSession fires the notifier while it runs.
  const session = startApp();
  const logins = vi.fn();
  session.loginNotifier.add(logins);
  await session.restoreStoredSession();

  expect(session.token).toBe('t1');
  expect(logins).toHaveBeenCalledOnce();
  expect(getService(UserProfileStore).getCurrentUserProfile()?.nickname).toBe('name of u1');
  expect(requestContext.buildRpcHeaders().Authorization).toBe('t1');
});

test('ends a stored login with invalid data, without waiting for the backend', async () => {
  const config = getAuthConfig();
  config.token = 't1';
  // This can't be parsed, so restoreStoredSession has no profile to pass on, and setSession takes
  // the branch that logs out and clears the store.
  config.loginResponseJson = '{damaged';
  await config.save();
  // Never settles. The restoration would hang here if setSession awaited the log-out request.
  answers.Logout = () => new Promise(() => {});

  const session = startApp();
  await session.restoreStoredSession();

  expect(session.token).toBe('');
  expect(getAuthConfig().token).toBe('');
});

test('a logout clears the phone even if neither backend nor chat can be reached', async () => {
  const session = startApp();
  // endSession collects the results of its steps with allSettled, so this rejection is logged and
  // the clearing goes on.
  session.beforeLogout(() => Promise.reject(new Error('no chat')));
  answers.ListStuffClubs = () => staffOf('c1');
  await session.setSession('t1', loginResponseOf('u1'), { persist: true });
  await getService(UserStateService).loadManagedClubAndSetHeader();
  expect(requestContext.buildRpcHeaders()).toHaveProperty('X-PELTRA-CLUB-ID', 'c1');
  await userKeyValueCache.putKeyValue('my_club_id', 'c1');
  await userKeyValueCache.putKeyValue('im_login_info', 'secret');

  const answer = await session.logoutSession();

  // The state tells only about the request to the backend, which has no entry for Logout. The
  // checks below show that the phone was cleared all the same.
  expect(answer.state).toBe('failed');
  expect(session.token).toBe('');
  // Compares the whole object, so neither the token nor the club header may be left.
  expect(requestContext.buildRpcHeaders()).toEqual({ 'User-Agent': '' });
  expect(getAuthConfig().token).toBe('');
  expect(getService(UserProfileStore).getCurrentUserProfile()).toBeUndefined();

  // The same user returns and gets the same box. A log-out only closes it, so the club is still
  // there, but the chat login was removed explicitly before the box was closed.
  await session.setSession('t2', loginResponseOf('u1'), { persist: true });
  expect(await userKeyValueCache.readKeyValueString('my_club_id')).toBe('c1');
  expect(await userKeyValueCache.readKeyValueString('im_login_info')).toBe('');
});

test('a login starts without the data of the last user', async () => {
  const session = startApp();
  const leaveChat = vi.fn(async () => {});
  session.beforeLogout(leaveChat);
  // Only the first token yields a club, so a club header after the second login could only be left
  // over from u1.
  answers.ListStuffClubs = (token) => (token === 't1' ? staffOf('c1') : staffOf());
  await session.setSession('t1', loginResponseOf('u1'), { persist: true });
  await getService(UserStateService).loadManagedClubAndSetHeader();
  // Keeps hold of the box of u1 beyond its end, like a task that is still running for that user.
  const { box } = userKeyValueCache;

  // No log-out comes in between: setSession finds a token and clears the old session itself, which
  // is why the chat step runs once.
  await session.setSession('t2', loginResponseOf('u2'), { persist: true });
  await box.putKeyValue('late', 'news of u1');

  expect(leaveChat).toHaveBeenCalledOnce();
  expect(requestContext.buildRpcHeaders()).toEqual({ 'User-Agent': '', Authorization: 't2' });
  expect(getAuthConfig().token).toBe('t2');
  // Opens the box of u1 again to see that the late write didn't get into it.
  await userKeyValueCache.openKeyValueBox('u1');
  expect(await userKeyValueCache.readKeyValueString('late')).toBe('');
});

test('a logout is sent with the token of the user who logs out', async () => {
  const session = startApp();
  const tokens: string[] = [];
  // logoutSession starts the request before it clears the token. In the other order, the header
  // would be empty and the backend couldn't tell whose session to end.
  answers.Logout = (token) => {
    tokens.push(token);
    return new Response();
  };
  await session.setSession('t1', loginResponseOf('u1'), { persist: true });
  expect((await session.logoutSession()).state).toBe('success');
  expect(tokens).toEqual(['t1']);
});

test('deletes all data together with the account, and nothing after a refused code', async () => {
  const session = startApp();
  const leaving = vi.fn();
  session.logoutNotifier.add(leaving);
  const leaveChat = vi.fn(async () => {});
  session.beforeLogout(leaveChat);
  answers.ListStuffClubs = () => staffOf('c1');
  await session.setSession('t1', loginResponseOf('u1'), { persist: true });
  await getService(UserStateService).loadManagedClubAndSetHeader();
  expect(requestContext.buildRpcHeaders()).toHaveProperty('X-PELTRA-CLUB-ID', 'c1');

  await userKeyValueCache.putKeyValue('my_club_id', 'c1');
  // An answer with an error status leaves the account in place, so endAccount must not go on to
  // leaveForGood: token, stored login and listeners stay untouched.
  answers.Deactivate = () => new Response('{"msg":"验证码错误"}', { status: 400 });
  expect(await session.deactivateAccount('challenge', '0000')).toMatchObject({ state: 'failed' });
  expect(session.token).toBe('t1');
  expect(getAuthConfig().token).toBe('t1');
  expect(leaving).not.toHaveBeenCalled();

  answers.Deactivate = () => new Response();
  expect(await session.deactivateAccount('challenge', '1234')).toMatchObject({ state: 'success' });
  expect(session.token).toBe('');
  expect(getAuthConfig()).toMatchObject({ token: '', loginResponseJson: '' });
  expect(requestContext.buildRpcHeaders()).toEqual({ 'User-Agent': '' });
  expect(getService(UserProfileStore).getCurrentUserProfile()).toBeUndefined();
  expect(leaving).toHaveBeenCalledOnce();
  expect(leaveChat).toHaveBeenCalledOnce();
  // Unlike a log-out, the end of an account deletes the box, so even the club that a returning
  // user would find again is gone.
  await userKeyValueCache.openKeyValueBox('u1');
  expect(await userKeyValueCache.readKeyValueString('my_club_id')).toBe('');
});

describe('when the answer to the end of an account is lost', () => {
  const refuse = () => new Response(null, { status: 401 });

  // Only these are faked. setImmediate stays real, because loseAnswer needs it to let pending work
  // on the stores go on.
  beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }));
  afterEach(() => void vi.useRealTimers());

  // Deactivate has no entry, so its request never gets an answer. The parameter decides what the
  // backend says when it is asked for the profile afterwards; without it, that request fails too.
  async function loseAnswer(profileAnswer?: () => Response) {
    const session = startApp();
    await session.setSession('t1', loginResponseOf('u1'), { persist: true });
    await userKeyValueCache.putKeyValue('my_club_id', 'c1');
    if (profileAnswer) answers.GetProfileV2 = profileAnswer;
    const pending = session.deactivateAccount('challenge', '1234');
    let answer: Awaited<typeof pending> | undefined;
    pending.then((value) => {
      answer = value;
    });
    // Moves the faked clock in steps of 500 ms, each followed by a real turn of the event loop.
    // One big jump wouldn't do, since further timers may be set only after work on the stores has
    // finished.
    while (!answer) {
      await vi.advanceTimersByTimeAsync(500);
      await new Promise(setImmediate);
    }
    return { session, answer };
  }

  async function readLeftClub() {
    await userKeyValueCache.openKeyValueBox('u1');
    return userKeyValueCache.readKeyValueString('my_club_id');
  }

  test('a refused session tells that it has ended', async () => {
    const { session, answer } = await loseAnswer(refuse);
    // The lost request and the refused profile together count as proof that the account is gone,
    // so the caller gets a success.
    expect(answer.state).toBe('success');
    expect(session.token).toBe('');
    expect(await readLeftClub()).toBe('');
  });

  test.each([
    ['still takes the person', () => new Response(), '没有等到答复，账号还没有注销'],
    ['is out of reach', undefined, '没有等到答复，联网后才知道账号是否已注销'],
  ])('and the backend %s, the next refusal tells it', async (_, profileAnswer, message) => {
    const { session, answer } = await loseAnswer(profileAnswer);
    expect(answer).toMatchObject({ state: 'failed', message });
    expect(session.token).toBe('t1');
    // The failed try is still noted on the phone. When both the call and the profile are refused
    // later, endRefusedSession finds that note, erases the user's data and reports a deleted
    // account and not an expired login.
    answers.GetProfileV2 = refuse;
    answers.GetSplash = refuse;
    await expect(adClient().callGetSplash()).rejects.toThrow();
    await vi.waitFor(() => expect(showTextToast).toHaveBeenCalledExactlyOnceWith('账号已注销'));
    expect(await readLeftClub()).toBe('');
  });

  test('a later start that the backend accepts forgets the try', async () => {
    const { session } = await loseAnswer();
    answers.GetProfileV2 = () => new Response();
    // On a slow machine, the clock has run far ahead meanwhile.
    const triedAt = Number(await userKeyValueCache.getKeyValue('deactivation_tried_at'));
    // Tests both sides of the limit: one millisecond before it, the note of the try survives even
    // though the backend accepts the session, and exactly at the limit it is dropped.
    vi.setSystemTime(triedAt + onceOnlyTimeoutMs - 1);
    await forgetFailedDeactivation();
    expect(await wasDeactivationTried()).toBe(true);
    vi.setSystemTime(triedAt + onceOnlyTimeoutMs);
    await forgetFailedDeactivation();
    expect(await wasDeactivationTried()).toBe(false);
    // Without the note, a refusal is an ordinary expiry: the box is closed and not deleted, so the
    // club is still 'c1'.
    expect(await session.endRefusedSession()).toBe('expired');
    expect(await readLeftClub()).toBe('c1');
  });
});

test('several refused calls end a session once, and a late one does not end the next session', async () => {
  const session = startApp();
  const handleSessionExpired = createSessionExpiredHandler(session);
  const profileCalls = vi.fn(() => new Response(null, { status: 401 }));
  answers.GetProfileV2 = profileCalls;
  await session.setSession('t1', loginResponseOf('u1'), { persist: true });

  // Both calls start before either has finished. They must share one profile request, one toast
  // and one visit to the log-in page.
  await Promise.all([handleSessionExpired('t1'), handleSessionExpired('t1')]);
  await vi.waitFor(() => expect(showTextToast).toHaveBeenCalled());
  expect(profileCalls).toHaveBeenCalledOnce();
  expect(showLoginPage).toHaveBeenCalledOnce();
  expect(showTextToast).toHaveBeenCalledExactlyOnceWith('登录已失效，请重新登录');
  expect(getAuthConfig().token).toBe('');

  await session.setSession('t2', loginResponseOf('u1'), { persist: true });
  // A refusal is judged by the token that its request was sent with. 't1' is no longer the current
  // one, so the session of 't2' goes on.
  await handleSessionExpired('t1');
  expect(session.token).toBe('t2');
  expect(showLoginPage).toHaveBeenCalledOnce();

  // The handler has to work again for the next session, so what it remembers of 't1' must not
  // silence it.
  expect(await handleSessionExpired('t2')).toBe('登录已失效，请重新登录');
  await vi.waitFor(() => expect(showLoginPage).toHaveBeenCalledTimes(2));
  expect(session.token).toBe('');
});

test('a session that expires during a workout ends after it, and says so at each refused call', async () => {
  const session = startApp();
  answers.GetProfileV2 = () => new Response(null, { status: 401 });
  answers.GetSplash = answers.GetProfileV2;
  await session.setSession('t1', loginResponseOf('u1'), { persist: true });
  // While this returns true, the user is told about the expiry but keeps the token.
  session.isUserBusy = () => true;
  const message = '登录已失效，运动照常记录，结束后请重新登录';
  await expect(adClient().callGetSplash()).rejects.toMatchObject({ message });
  await expect(adClient().callGetSplash()).rejects.toMatchObject({ message });
  // Each of the two calls is rejected with the message, but the toast appears just once.
  expect(showTextToast).toHaveBeenCalledExactlyOnceWith(message);
  expect(session.token).toBe('t1');

  session.isUserBusy = () => false;
  // The first refused call after the workout ends the session, now with the usual message.
  await expect(adClient().callGetSplash()).rejects.toThrow('登录已失效，请重新登录');
  await vi.waitFor(() => expect(showLoginPage).toHaveBeenCalledOnce());
  expect(session.token).toBe('');
});

test('a call that is refused during a log-out shows nothing to the next user', async () => {
  const session = startApp();
  answers.GetProfileV2 = () => new Response(null, { status: 401 });
  answers.GetSplash = answers.GetProfileV2;
  // endSession runs this step while the token is still 't1', so the refusal arrives in the middle
  // of a log-out that is already ending the session.
  session.beforeLogout(() => adClient().callGetSplash());
  await session.setSession('t1', loginResponseOf('u1'), { persist: true });
  await session.logoutSession();
  await session.setSession('t2', loginResponseOf('u2'), { persist: true });
  expect(showLoginPage).not.toHaveBeenCalled();
  expect(showTextToast).not.toHaveBeenCalled();
});

test.each([
  ['accepts the session', () => new Response()],
  ['is out of reach', () => Promise.reject(new TypeError('Failed to fetch'))],
])('a refusal by one service does not end the session while the backend %s', async (_, answer) => {
  const session = startApp();
  answers.GetProfileV2 = answer;
  // The status alone doesn't end the session: the profile request has the last word, and here it
  // either succeeds or can't be sent. The caller still gets the service's own message.
  answers.GetSplash = () => new Response('{"msg":"没有权限"}', { status: 401 });
  await session.setSession('t1', loginResponseOf('u1'), { persist: true });
  await expect(adClient().callGetSplash()).rejects.toMatchObject({ message: '没有权限' });
  expect(session.token).toBe('t1');
  expect(showLoginPage).not.toHaveBeenCalled();
});

test('drops a club that arrives after another login', async () => {
  let answerLate: (response: Response) => void = () => {};
  answers.ListStuffClubs = (token) => (token === 't1' ? staffOf('c1') : staffOf());
  answers.GetClubInfo = () =>
    new Promise((resolve) => {
      answerLate = resolve;
    });
  const session = startApp();
  const userState = getService(UserStateService);
  await session.setSession('t1', loginResponseOf('boss'), { persist: true });
  const lateLoad = userState.loadManagedClubAndSetHeader();
  // Waits until the club request is under way. The initial function takes no parameter and has
  // length 0, while the resolve function of a promise has length 1.
  await vi.waitFor(() => expect(answerLate).toHaveLength(1), { timeout: 4000 });
  await session.clearSession();
  await session.setSession('t2', loginResponseOf('member'), { persist: true });
  await userState.loadManagedClubAndSetHeader();

  // The club of the boss arrives only now, when the member is logged in. It may neither become the
  // current club nor be written to the member's box.
  answerLate(new Response(clubInfo));
  await lateLoad;
  expect(userState.currentClubId).toBe('');
  expect(await userKeyValueCache.readKeyValueString('club_info_of:c1')).toBe('');
});

test('a session that ends in an old tab does not end the login of another tab', async () => {
  const session = startApp();
  await session.setSession('t1', loginResponseOf('u1'), { persist: true });
  // After the reset, the import below yields a second copy of the module with its own state in
  // memory but the same database, as in another tab.
  vi.resetModules();
  const otherTab = await import('#/data/stores/configDatabase');
  await otherTab.openConfigDatabase();
  // The database now holds 't2', while the session here still has 't1' in memory.
  Object.assign(otherTab.getAuthConfig(), { token: 't2', loginResponseJson: '{}' });
  await otherTab.getAuthConfig().save();
  Object.assign(otherTab.getProfileConfig(), { baseJson: 'profile of u2' });
  await otherTab.getProfileConfig().save();

  // removeStored compares the stored token with the one that ends. 't2' is neither empty nor 't1',
  // so it returns false and the profile is left alone too.
  await session.clearSession();
  expect(session.token).toBe('');
  // Reads the database again, so that the checks see what the other tab saved and not this tab's
  // copy.
  await openConfigDatabase();
  expect(getAuthConfig().token).toBe('t2');
  expect(getProfileConfig().baseJson).toBe('profile of u2');
});
