/*
 * Builds the links for one fixed position and parses them again with `URL`, so the expectations
 * compare the decoded values that an app would receive.
 */
import { expect, it } from 'vitest';
import { listMapApps } from './mapApps';

const addressesOf = (name: string, address: string) =>
  listMapApps({ name, address, latitude: 30.2417, longitude: 120.1731 }).map(
    ({ url }) => new URL(url),
  );

it('encodes special characters in names and addresses', () => {
  const [amap, baidu, tencent, apple] = addressesOf('A&B #1?', '路;100%');
  expect(amap?.searchParams.get('name')).toBe('A&B #1?');
  // Longitude comes first here, latitude first in the `ll` below; `toFixed(6)` pads 30.2417 to
  // 30.241700.
  expect(amap?.searchParams.get('position')).toBe('120.173100,30.241700');
  expect(baidu?.searchParams.get('content')).toBe('路;100%');
  expect(baidu?.searchParams.get('coord_type')).toBe('gcj02');
  expect(tencent?.searchParams.get('referer')).toBe('peltra');
  expect(apple?.searchParams.get('ll')).toBe('30.241700,120.173100');
});

it('uses the address as the title of a place without a name', () => {
  const [amap] = addressesOf('', '龙井路 1 号');
  expect(amap?.searchParams.get('name')).toBe('龙井路 1 号');
});
