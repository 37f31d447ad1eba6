import { expect, it, vi } from 'vitest';
import { getPlatformPermissionStatus, requestPlatformPermission } from './permissions';

it('knows what was allowed where the browser only ever says that it would ask', async () => {
  vi.stubGlobal('navigator', {
    geolocation: { getCurrentPosition: (onFound: () => void) => onFound() },
  });
  expect(await getPlatformPermissionStatus('geolocation')).toBe('denied');
  expect(await requestPlatformPermission('geolocation')).toBe('granted');
  expect(await getPlatformPermissionStatus('geolocation')).toBe('granted');
});
