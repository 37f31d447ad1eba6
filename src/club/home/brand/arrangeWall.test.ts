/*
 * Checks the order in which few, one, too many and no photos fill the sixteen places, one
 * hexadecimal digit for each.
 */
import { expect, it } from 'vitest';
import { arrangeWall } from './arrangeWall';

it.each([
  [3, '0122100122100122'],
  [1, '0000000000000000'],
  [20, '0123456789ABCDEF'],
  [0, ''],
])('fills the wall with %i photos', (count, wall) => {
  const photos = Array.from({ length: count }, (_, index) => index);
  const places = arrangeWall(photos).map((photo) => photo.toString(16).toUpperCase());
  expect(places.join('')).toBe(wall);
});
