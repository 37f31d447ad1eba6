/*
 * Checks which page the redirect shows for a given consent and session, and what happens after the
 * log-in to a location that was held back. `startApp` loads the modules afresh with the wanted
 * state, while the stubbed session storage and history live outside them, as they do in a browser
 * across a reload. The later cases follow a location from the redirect to the main page and the
 * page opened above it.
 */
import 'fake-indexeddb/auto';
import { expect, it, vi } from 'vitest';

const storage = new Map<string, string>();
vi.stubGlobal('sessionStorage', {
  getItem: (key: string) => storage.get(key),
  setItem: (key: string, value: string) => storage.set(key, value),
  removeItem: (key: string) => storage.delete(key),
});

/** Undefined for a link from outside. After a reload, the browser restores it. */
let historyState: object | undefined;
// A getter, so that a test can change `historyState` after the stub is installed.
vi.stubGlobal('history', {
  get state() {
    return historyState;
  },
});

/** Consent is cached in a module, so each case loads the modules again. */
let userId = '';
async function startApp(consent: boolean | undefined, token: string) {
  // The reset must come before the imports, so that the services are registered in the same fresh
  // locator that the redirect uses.
  vi.resetModules();
  const { appKeyValueCache } = await import('#/data/stores/keyValueCache');
  const { registerService } = await import('#/services/locator');
  const { AppSession } = await import('#/services/session');
  await appKeyValueCache.openKeyValueBox('peltra_kvcache_test');
  // Removes what an earlier case may have stored. Undefined then means that the user was not asked
  // yet, which differs from a stored false.
  await appKeyValueCache.removeKeyValue('has_agree_privacy');
  if (consent !== undefined) await appKeyValueCache.putKeyValue('has_agree_privacy', consent);
  registerService(AppSession, { token } as never);
  const { UserProfileStore } = await import('#/services/userProfileStore');
  // Reads `userId` at the time of the call, so a test can switch users after the start.
  registerService(UserProfileStore, { getCurrentUserProfile: () => ({ id: userId }) } as never);
  return import('./redirect');
}

// Consent is checked before the session, so a token alone still leads to the privacy page. Once
// both are present, the two gate pages lead to the main page at '//', and other locations pass.
it.each([
  // stored consent, token, location, target
  [undefined, '', '/splash', '/unauth/privacy_page'],
  [undefined, 'token', '/', '/unauth/privacy_page'],
  [false, 'token', '/settings', '/unauth/privacy_page'],
  [undefined, '', '/unauth/privacy_page', undefined],
  [undefined, '', '/unauth/ov_web_page', undefined],
  [undefined, '', '/unauthorized', undefined],
  [true, '', '/splash', '/unauth'],
  [true, '', '/', '/unauth'],
  [true, '', '/unauth/sms_verify', undefined],
  [true, 'token', '/unauth', '//'],
  [true, 'token', '/unauth/privacy_page', '//'],
  [true, 'token', '/unauth/ov_web_page', undefined],
  [true, 'token', '/splash', undefined],
  [true, 'token', '/settings', undefined],
])('with consent %s and token "%s", %s leads to %s', async (consent, token, path, target) => {
  const { routerRedirect } = await startApp(consent, token);
  expect(await routerRedirect(path)).toBe(target);
});

it.each([
  ['/post_detail?campaignId=c1', '/post_detail?campaignId=c1'],
  ['/settings', '/settings'],
  ['//?tabIndex=2', undefined],
  ['/splash', undefined],
  ['/complete_profile', undefined],
  ['/unknown', undefined],
  ['/interaction_webview?pageUrl=https%3A%2F%2Felsewhere.test', undefined],
  ['/unauth/sms_verify', undefined],
  // These pages return a result, so they need an opener.
  ['/create_questionnaire?isPrerequisite=true', undefined],
  ['/questionnaire?questionnaireId=q1&participantId=', undefined],
  [
    '/questionnaire?questionnaireId=q1&participantId=p1',
    '/questionnaire?questionnaireId=q1&participantId=p1',
  ],
])('remembers %s before the log-in and opens %s after it', async (location, destination) => {
  storage.clear();
  // With consent but no token, the redirect leads to the log-in page and remembers the location.
  const { routerRedirect } = await startApp(true, '');
  const { navigation } = await import('#/navigation/navigator');
  const push = vi.spyOn(navigation, 'pushLocation').mockResolvedValue(undefined);
  const { openDestination } = await import('./destination');
  await routerRedirect(location);
  // A visit to '/' in between must not replace the remembered page.
  await routerRedirect('/');
  openDestination();
  // The second call must open nothing, since a destination is used up by the first.
  openDestination();
  expect(push.mock.calls).toEqual(destination ? [[destination]] : []);
});

it.each([
  ['the same user continues', 'u1', {}, '//?tabIndex=2', ['/settings']],
  ['another user starts anew', 'u2', {}, '/', []],
  ['a link from outside is for everybody', 'u2', undefined, '//?tabIndex=2', ['/settings']],
])('after a reload without a session, %s', async (_, nextUser, state, main, above) => {
  storage.clear();
  userId = 'u1';
  const { routerRedirect } = await startApp(true, '');
  const { navigation } = await import('#/navigation/navigator');
  const push = vi.spyOn(navigation, 'pushLocation').mockResolvedValue(undefined);
  const { openDestination, rememberTabUser } = await import('./destination');
  const { findMainLocation } = await import('./mainLocation');
  // Runs while 'u1' is the current user, so that the log-in of 'u2' can be told apart later.
  rememberTabUser();
  historyState = state;
  // Both locations are held back. The tab returns as the main location, and '/settings' is opened
  // above it.
  for (const page of ['//?tabIndex=2', '/settings']) await routerRedirect(page);

  userId = nextUser;
  // For 'u2' with a restored history state, both memories are dropped: the main location is '/'
  // and nothing is opened. Without a state, the locations came from a link and are kept for any
  // user.
  expect(await findMainLocation()).toBe(main);
  openDestination();
  expect(push.mock.calls.flat()).toEqual(above);
});
