/*
 * Checks `isAtRoute` with positions just inside and just outside its reach of 300 metres, and with
 * an empty track.
 */
import { expect, it } from 'vitest';
import { isAtRoute } from './isAtRoute';

/**
 * Near the equator, a degree of longitude is about as long as one of latitude, so one factor
 * serves both.
 */
const metresPerDegree = 111_195;
/** A position with these distances from the start of the route, in metres. */
const at = (north: number, east: number) => ({
  latitude: north / metresPerDegree,
  longitude: east / metresPerDegree,
});
/**
 * An L of two 5 km legs, so the middle of a leg is 2.5 km from the nearest point.
 */
const track = [at(0, 0), at(5000, 0), at(5000, 5000)];

it.each([
  ['on the way, far from every point of the track', at(2500, 0), true],
  ['beside the way', at(2500, 290), true],
  ['at home, a few streets away', at(2500, 310), false],
  ['just before the start', at(-290, 0), true],
  ['beyond the end, on the same line', at(5000, 5310), false],
])('somebody %s', (_, person, isThere) => {
  expect(isAtRoute(person, track)).toBe(isThere);
});

it('nobody is at a route without a track', () => {
  expect(isAtRoute(at(0, 0), [])).toBe(false);
});
