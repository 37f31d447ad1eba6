/*
 * Guesses the maker of a phone from its model name and returns the background guides that fit it.
 */
import type { BackgroundGuideKind } from '../routes';

export interface MakerGuides {
  background?: BackgroundGuideKind;
  battery?: BackgroundGuideKind;
}

/** `models` matches the model names of a maker: a browser doesn't tell the maker. */
const makers: readonly (MakerGuides & { models: RegExp })[] = [
  {
    models: /xiaomi|redmi|poco|^mi\b|^m\d{4}[a-z]|^2\d{3,}[a-z0-9]+$/i,
    background: 'xiaomibackground',
    battery: 'xiaomibattery',
  },
  { models: /huawei|^[a-z]{3}-[a-z]{2}\d{2}/i, battery: 'huaweiautostart' },
  { models: /oppo|^p[a-z]{2,3}\d{2,3}$/i, battery: 'oppoautostart' },
  { models: /vivo|^v\d{4}/i, background: 'vivobackground', battery: 'vivobattery' },
];

export function findMakerGuides(model: string): MakerGuides {
  // The first match wins, so a broad pattern must not come before a narrower one. An unknown model
  // gives an empty object, so callers can read both fields without a check.
  return makers.find(({ models }) => models.test(model)) ?? {};
}
