/*
 * Checks that model names lead to the guides of their maker, both with the brand in the name and
 * with a bare model code.
 */
import { expect, it } from 'vitest';
import { findMakerGuides } from './phoneMaker';

// Undefined means that there is no such guide: Huawei and Oppo have only the battery one, and an
// unknown or empty name has neither.
it.each([
  ['Redmi K30 Pro', 'xiaomibackground', 'xiaomibattery'],
  ['MI 9', 'xiaomibackground', 'xiaomibattery'],
  ['M2012K11AC', 'xiaomibackground', 'xiaomibattery'],
  ['23013RK75C', 'xiaomibackground', 'xiaomibattery'],
  ['HUAWEI P40', undefined, 'huaweiautostart'],
  ['ELS-AN00', undefined, 'huaweiautostart'],
  ['PGEM10', undefined, 'oppoautostart'],
  ['PHZ110', undefined, 'oppoautostart'],
  ['V2049A', 'vivobackground', 'vivobattery'],
  ['vivo X60', 'vivobackground', 'vivobattery'],
  ['Pixel 7', undefined, undefined],
  ['', undefined, undefined],
])('knows where the phone %j keeps apps alive', (model, background, battery) => {
  const guides = findMakerGuides(model);
  expect([guides.background, guides.battery]).toEqual([background, battery]);
});
