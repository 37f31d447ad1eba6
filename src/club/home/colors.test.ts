import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { ColorSchema } from '#/proto/gen/types_pb';
import { darkenForWhiteText, toCssColor } from './colors';

it.each([
  ['a dark ground stays', '264653', '#264653'],
  ['white becomes the lightest grey that carries white words', 'ffffff', '#767676'],
  ['a bright colour keeps its hue', 'ffcc00', '#917300'],
])('%s', (_, color, ground) => {
  expect(darkenForWhiteText(color)).toBe(ground);
});

it.each([
  ['without alpha is opaque', {}, '#33669aff'],
  ['with half an alpha lets half through', { alpha: 0.5 }, '#33669a80'],
  ['with an alpha of 0 is clear', { alpha: 0 }, '#33669a00'],
])('a colour %s', (_, alpha, written) => {
  const color = create(ColorSchema, { red: 0.2, green: 0.4, blue: 0.604, ...alpha });
  expect(toCssColor(color)).toBe(written);
});
