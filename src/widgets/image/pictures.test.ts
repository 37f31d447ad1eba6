/*
 * Checks how thumbnails are scaled, which width is requested for a box, and that addresses outside
 * the picture service come back without a `w` parameter.
 */
import { expect, it } from 'vitest';
import { fitThumbnailSize } from './fitThumbnailSize';
import { buildSrcSet, choosePictureSize } from './pictureSizes';

it.each([
  [1080, 1920, 110.25, 196],
  [4000, 500, 196, 56],
  [500, 4000, 56, 196],
  [40, 40, 56, 56],
  [100, 150, 100, 150],
  [0, 500, 56, 56],
])('shows a thumbnail of %d × %d as %d × %d', (width, height, shownWidth, shownHeight) => {
  const shown = fitThumbnailSize(width, height);
  // Compares loosely because 1 / 3.5 isn't exact in binary, so a tall picture's 56 may be off by a
  // rounding error.
  expect(shown.width).toBeCloseTo(shownWidth);
  expect(shown.height).toBeCloseTo(shownHeight);
});

const ownFace = 'https://peltra.test/pictures/face/1.webp';

// 120 × 4/3 × 2 needs 320, and the next width up is 360. 1000 × 3 needs more than the list offers,
// so its widest entry is taken.
it.each([
  [24, 1, 2, `${ownFace}?w=120`],
  [120, 4 / 3, 2, `${ownFace}?w=360`],
  [375, 1, 3, `${ownFace}?w=1500`],
  [1000, 1, 3, `${ownFace}?w=1500`],
])('loads for a box of %d pixels, crop %f and density %d: %s', (width, crop, density, size) => {
  expect(choosePictureSize(ownFace, width, crop, density)).toBe(size);
});

it('requests other sizes only from the own picture service', () => {
  expect(buildSrcSet(`${ownFace}?v=2`)).toContain(`${ownFace}?v=2&w=240 240w`);
  expect(choosePictureSize(`${ownFace}?v=2`, 100, 1, 2)).toBe(`${ownFace}?v=2&w=240`);
  for (const other of ['https://elsewhere.test/face.jpg?sign=a', '/assets/cover.svg', 'https://']) {
    expect(buildSrcSet(other)).toBeUndefined();
    expect(choosePictureSize(other, 100, 1, 2)).toBe(other);
  }
});
