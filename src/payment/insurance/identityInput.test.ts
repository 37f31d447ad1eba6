import { expect, it } from 'vitest';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import {
  emptyIdentity,
  findInsurableBirthdays,
  findMissingPart,
  type IdentityInput,
} from './identityInput';

const texts = {
  name: { idCard: 'name', passport: 'passport name' },
  number: { idCard: 'number', passport: 'passport number' },
};
const passport: Partial<IdentityInput> = { kind: 'passport', name: 'Su He' };
const gender = GenderOfPeltra.GENDER_FEMALE;
const birthday = { year: 1990, month: 3, day: 7 };

it.each<[string | undefined, Partial<IdentityInput>]>([
  ['name', {}],
  ['name', { name: '  ', number: '1' }],
  ['number', { name: '苏禾', number: ' ' }],
  [undefined, { name: '苏禾', number: '1' }],
  ['passport name', { kind: 'passport', number: 'E1' }],
  ['请选择性别', { ...passport, birthday }],
  ['passport number', { ...passport, gender }],
  ['请填写出生日期', { ...passport, gender, number: 'E1' }],
  [undefined, { ...passport, gender, number: 'E1', birthday }],
])('asks for %s first', (missing, input) => {
  expect(findMissingPart({ ...emptyIdentity, ...input }, texts)).toBe(missing);
});

it('accepts people from 1 to 70 years inclusive', () => {
  const { min, max } = findInsurableBirthdays(new Date(2026, 4, 20, 9));
  expect([min, max]).toEqual([new Date(1955, 4, 21), new Date(2025, 4, 20)]);
});
