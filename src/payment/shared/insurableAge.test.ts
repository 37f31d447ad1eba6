/*
 * Pins both ends of the insurable range to the day, with readBirthday feeding isInsurable.
 */
import { expect, it } from 'vitest';
import { isInsurable, readBirthday } from './insurableAge';

/**
 * With this date, birthdays from 21 May 1955 to 20 May 2025 are accepted, both included.
 */
const now = new Date(2026, 4, 20, 9);

it.each([
  ['two months', '330106202603200014', false],
  ['a day before the first birthday', '330106202505210014', false],
  ['on the first birthday', '330106202505200014', true],
  ['an adult', '33010619900307001x', true],
  ['on the last day at 70', '330106195505210014', true],
  ['on the 71st birthday', '330106195505200014', false],
  ['77', '330106194903070014', false],
])('insures people from 1 to 70 years: %s', (_, idCardNo, expected) => {
  const birthday = readBirthday(idCardNo);
  // An unreadable number would give undefined here, which fails even the cases that expect false.
  expect(birthday && isInsurable(birthday, now)).toBe(expected);
});

it('finds a birthday only in a complete number', () => {
  expect(readBirthday('33010619900307')).toBeUndefined();
});
