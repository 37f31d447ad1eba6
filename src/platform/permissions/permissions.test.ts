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
