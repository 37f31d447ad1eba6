/*
 * Runs `choosePointNames` on small layouts given in pixels and compares the joined ids with the
 * expected letters. Each layout is checked twice: at the base zoom, where things may collide, and
 * four levels closer, where they have moved apart.
 */
import { expect, it } from 'vitest';
import { GeoPoint } from '#/platform/location/geoPoint';
import { choosePointNames } from './choosePointNames';

/**
 * The offsets in the table are pixels at this zoom, so changing it here keeps the layouts the
 * same.
 */
const zoom = 16;
/** At this zoom, near the equator. */
const degreesPerPixel = 360 / (256 * 2 ** zoom);
/** A position in pixels to the right and down. */
const at = (x: number, y: number) => new GeoPoint(-y * degreesPerPixel, x * degreesPerPixel);
/**
 * The default name has two characters, which gives the minimum width of 48 pixels, or 24 to each
 * side.
 */
const point = (id: string, x: number, y: number, name = '亭子') => ({
  id,
  name,
  position: at(x, y),
});

// With names 24 pixels to each side, points 60 apart leave a gap (24 < 36), but points 40 apart
// overlap (24 > 16) and the earlier one wins. Text scale 1.3 makes 31.2 to each side, so even 60
// is too close.
it.each([
  { what: 'points far apart', points: [point('a', 0, 0), point('b', 60, 0)], names: 'ab' },
  { what: 'names side by side', points: [point('a', 0, 0), point('b', 40, 0)], names: 'a' },
  { what: 'a name over another point', points: [point('a', 0, 0), point('b', 0, -24)], names: 'b' },
  {
    what: 'a long name',
    points: [point('a', 0, 0), point('b', 60, 0, '很长很长的名字')],
    names: 'a',
  },
  {
    what: 'a photo of the point itself',
    points: [point('a', 0, 0)],
    photos: [at(0, 0)],
    names: 'a',
  },
  { what: 'a photo above', points: [point('a', 0, 0)], photos: [at(0, -40)], names: '' },
  { what: 'a face', points: [point('a', 0, 0)], people: [at(30, -20)], names: '' },
  { what: "the route's label", points: [point('a', 0, 0)], label: at(20, 40), names: '' },
  {
    what: 'large text',
    points: [point('a', 0, 0), point('b', 60, 0)],
    textScale: 1.3,
    names: 'a',
  },
])(
  'shows only names that cover nothing else: $what',
  ({ points, photos = [], people = [], label, textScale, names }) => {
    const around = { photos, people, label };
    expect([...choosePointNames(points, around, zoom, textScale)].join('')).toBe(names);
    // Four levels closer, distances are 16 times as large while the markers keep their size: 40
    // pixels become 640, so every name fits.
    expect(choosePointNames(points, around, zoom + 4, textScale).size).toBe(points.length);
  },
);
