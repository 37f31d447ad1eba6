/*
 * Runs the permission functions against stubbed navigators that lack `permissions`, so each state
 * query throws and counts as 'prompt'.
 */
import { expect, it, vi } from 'vitest';
import { getPlatformPermissionStatus, requestPlatformPermission } from './permissions';

it('remembers a granted permission when the browser always reports "prompt"', async () => {
  vi.stubGlobal('navigator', {
    geolocation: { getCurrentPosition: (onFound: () => void) => onFound() },
  });
  expect(await getPlatformPermissionStatus('geolocation')).toBe('denied');
  expect(await requestPlatformPermission('geolocation')).toBe('granted');
  expect(await getPlatformPermissionStatus('geolocation')).toBe('granted');
});

it('lets Safari ask for the position, which it does only with a timeout', async () => {
  const refuse = { code: 1, PERMISSION_DENIED: 1 };
  const timeOut = { code: 3, PERMISSION_DENIED: 1 };
  vi.stubGlobal('navigator', {
    geolocation: {
      // Without a timeout this reports code 3, which doesn't count as a refusal, so the request
      // would return 'granted' and the test would fail.
      getCurrentPosition: (
        _: unknown,
        onError: (error: object) => void,
        { timeout }: PositionOptions,
      ) => onError(timeout ? refuse : timeOut),
    },
  });
  // The module remembers the grant from the first test and would return it without asking; a new
  // import starts with none.
  vi.resetModules();
  const { requestPlatformPermission: request } = await import('./permissions');
  expect(await request('geolocation')).toBe('denied');
});
