/*
 * Checks which source of the extension wins.
 */
import { expect, test } from 'vitest';
import { fileExtensionOf } from './fileExtension';

// Dots outside the file name don't count, neither in the query `?size=2.5` nor in the folder
// `v1.2`.
test.each([
  ['/photos/cat', 'jpg', '.jpg'],
  ['/photos/cat.gif', '.png', '.png'],
  ['/photos/photo.JPEG', undefined, '.JPEG'],
  ['https://cdn.example.com/a/cover.webp?size=2.5', undefined, '.webp'],
  ['https://cdn.example.com', undefined, '.txt'],
  ['/v1.2/photo', undefined, '.txt'],
])('%s, asked for %s', (address, extension, expected) => {
  expect(fileExtensionOf(address, extension)).toBe(expected);
});
