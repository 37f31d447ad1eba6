/*
 * Checks the darkening of backgrounds and the writing of colours as CSS.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { ColorSchema } from '#/proto/gen/types_pb';
import { darkenForWhiteText, toCssColor } from './colors';

it.each([
  ['keeps a dark colour', '264653', '#264653'],
  ['turns white into the lightest grey with enough contrast', 'ffffff', '#767676'],
  ['keeps the hue of a bright colour', 'ffcc00', '#917300'],
])('%s', (_, color, ground) => {
  expect(darkenForWhiteText(color)).toBe(ground);
});

// Shares are rounded to the nearest channel value: 0.604 × 255 = 154.02 gives 9a, and 0.5 × 255 =
// 127.5 gives 128, which is 80.
it.each([
  ['is opaque without alpha', {}, '#33669aff'],
  ['is half transparent with alpha 0.5', { alpha: 0.5 }, '#33669a80'],
  ['is transparent with alpha 0', { alpha: 0 }, '#33669a00'],
])('a colour %s', (_, alpha, written) => {
  const color = create(ColorSchema, { red: 0.2, green: 0.4, blue: 0.604, ...alpha });
  expect(toCssColor(color)).toBe(written);
});
