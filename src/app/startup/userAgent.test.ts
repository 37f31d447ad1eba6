/*
 * Fixes how installers map to store names and the exact User-Agent text, which changes with any
 * edit of its format.
 */
import { expect, test } from 'vitest';
import { buildUserAgent, installerStoreName } from './userAgent';

// A full package name passes unchanged, and an empty name counts like a missing one.
test.each([
  ['com.xiaomi.market', 'com.xiaomi.market'],
  ['xiaomi', 'com.xiaomi.market'],
  ['', 'peltra'],
  [undefined, 'peltra'],
])('names the installer %s as %s', (installer, name) => {
  expect(installerStoreName(installer)).toBe(name);
});

test('builds the User-Agent in the format of the backend', () => {
  const text = buildUserAgent({
    version: '1.2.3',
    buildNumber: '45',
    device: { brand: 'Acme', model: 'X1', androidRelease: '13' },
    locale: 'zh_CN',
    installer: undefined,
  });
  expect(text).toBe('Vallo/1.2.3-45 android/13 mode/AcmeX1 local/zh_CN installerPkg/peltra');
});
