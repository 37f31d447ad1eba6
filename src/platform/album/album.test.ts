/*
 * Checks that file names drop the query, keep an existing extension, and otherwise take one from
 * the type without its parameters.
 */
import { expect, it } from 'vitest';
import { nameFile } from './album';

it.each([
  ['https://objects.test/a/clip.mp4?sign=x/y.z', 'video/mp4', 'clip.mp4'],
  ['https://objects.test/post/8f3a', 'image/jpeg', '8f3a.jpeg'],
  ['https://objects.test/', 'video/webm;codecs=vp9', 'Peltra.webm'],
  ['Peltra-1', 'image/svg+xml', 'Peltra-1.svg'],
])('names the file of %s (%s) %s', (address, type, name) => {
  expect(nameFile(address, type)).toBe(name);
});
