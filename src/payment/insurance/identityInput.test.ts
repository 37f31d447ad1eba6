/*
 * Checks which message `findProblem` returns first. Each case lays a few values over the empty
 * input, and those with several gaps fix the order of the checks.
 */
import { expect, it } from 'vitest';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { insurableAgeNotice } from '../shared/insurableAge';
import { emptyIdentity, findProblem, type IdentityInput } from './identityInput';

/**
 * The texts differ by kind, so a message for the wrong document would fail.
 */
const texts = {
  name: { idCard: 'name', passport: 'passport name' },
  number: { idCard: 'number', passport: 'passport number' },
};
const passport: Partial<IdentityInput> = { kind: 'passport', name: 'Su He' };
const gender = GenderOfPeltra.GENDER_FEMALE;
const birthday = { year: 1990, month: 3, day: 7 };
/**
 * Month 4 is May. The fixed date keeps the ages stable: someone born on 7 March 1949 is 77.
 */
const now = new Date(2026, 4, 20, 9);

// The spaces around the long ID number check that it is trimmed before the birthday is read.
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
  [insurableAgeNotice, { name: '苏禾', number: ' 330106194903070014 ' }],
  [
    insurableAgeNotice,
    { ...passport, gender, number: 'E1', birthday: { ...birthday, year: 1949 } },
  ],
])('asks for %s first', (problem, input) => {
  expect(findProblem({ ...emptyIdentity, ...input }, texts, now)).toBe(problem);
});
