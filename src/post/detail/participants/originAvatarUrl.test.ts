/*
 * Checks that a URL gets the original style whether it has no style, another one or already the
 * right one, and that an empty URL stays empty.
 */
import { expect, it } from 'vitest';
import { originAvatarUrl } from './originAvatarUrl';

it.each([
  ['https://a.test/face.jpg', 'https://a.test/face.jpg?x-oss-process=style/origin'],
  [
    'https://a.test/face.jpg?x-oss-process=style/small',
    'https://a.test/face.jpg?x-oss-process=style/origin',
  ],
  [
    'https://a.test/face.jpg?x-oss-process=style/origin',
    'https://a.test/face.jpg?x-oss-process=style/origin',
  ],
  ['', ''],
])('%s', (url, origin) => {
  expect(originAvatarUrl(url)).toBe(origin);
});
