/*
 * Checks how `findSkinImage` chooses a picture by position and end time. The cases share one set
 * of pictures and vary the end, the position and the expected url.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { expect, it } from 'vitest';
import { GetSkinDetailResponseSchema, SkinPosition } from '#/proto/gen/brand_pb';
import { findSkinImage } from './brandSkins';

/**
 * Passed in as the present time, so the results don't depend on the clock.
 */
const now = 1_800_000_000_000;
const { POST_HEADER, POST_BTN_BACKGROUND, POST_SHARE } = SkinPosition;

// The skin does have a POST_BTN_BACKGROUND picture, so the last two cases are undefined because of
// the end alone.
it.each([
  ['the first picture of a place', now + 1000, POST_HEADER, 'top'],
  ['none for another place', now + 1000, POST_SHARE, undefined],
  ['none after its time', now - 1000, POST_BTN_BACKGROUND, undefined],
  ['none without an end', undefined, POST_BTN_BACKGROUND, undefined],
])('a skin has %s', (_, end, position, url) => {
  const skin = create(GetSkinDetailResponseSchema, {
    skinDetail: {
      expirationTime: end ? timestampFromMs(end) : undefined,
      // It starts tomorrow, but cards already show it.
      effectiveTime: timestampFromMs(now + 86_400_000),
      resources: [
        { position: POST_HEADER, url: 'top' },
        { position: POST_HEADER, url: 'another top' },
        { position: POST_BTN_BACKGROUND, url: 'bottom' },
      ],
    },
  });
  expect(findSkinImage(skin, position, now)).toBe(url);
});
