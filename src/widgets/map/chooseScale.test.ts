/*
 * Checks distance and bar length together, with cases for each of the factors 1, 2 and 5.
 */
import { expect, it } from 'vitest';
import { GeoPoint } from '#/platform/location/geoPoint';
import { chooseScale } from './chooseScale';

// At zoom 8 a pixel of the equator is 611.5 metres.
it.each([
  ['a country', 0, 5, { metres: 200_000, pixels: 41 }],
  ['a city', 0, 11, { metres: 5000, pixels: 65 }],
  ['the same zoom, half as much land', 60, 11, { metres: 2000, pixels: 52 }],
  ['a street', 30, 17, { metres: 50, pixels: 48 }],
  ['a doorstep', 30, 20, { metres: 10, pixels: 77 }],
])('%s', (_, latitude, zoom, scale) => {
  // At zoom 11 on the equator, 80 pixels span about 6115 metres, so 5000 fits and takes 65.
  expect(chooseScale({ target: new GeoPoint(latitude, 120), zoom })).toEqual(scale);
});
