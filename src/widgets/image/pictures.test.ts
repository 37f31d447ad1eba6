import { expect, it } from 'vitest';
import { fitThumbnailSize } from './fitThumbnailSize';
import { buildSrcSet } from './pictureSizes';

it.each([
  [1080, 1920, 110.25, 196],
  [4000, 500, 196, 56],
  [500, 4000, 56, 196],
  [40, 40, 56, 56],
  [100, 150, 100, 150],
  [0, 500, 56, 56],
])('shows a thumbnail of %d × %d as %d × %d', (width, height, shownWidth, shownHeight) => {
  const shown = fitThumbnailSize(width, height);
  expect(shown.width).toBeCloseTo(shownWidth);
  expect(shown.height).toBeCloseTo(shownHeight);
});

it('lists sizes only for the own picture service', () => {
  expect(buildSrcSet('https://peltra.test/pictures/face/1.svg?v=2')).toContain(
    'https://peltra.test/pictures/face/1.svg?v=2&w=240 240w',
  );
  expect(buildSrcSet('https://peltra.test/pictures/cover/1.svg', 4 / 3)).toContain('w=480 360w');
  expect(buildSrcSet('https://elsewhere.test/face.jpg?sign=a')).toBeUndefined();
  expect(buildSrcSet('/assets/cover.svg')).toBeUndefined();
  expect(buildSrcSet('https://')).toBeUndefined();
});
