/*
 * Checks at which question the onboarding resumes, by taking answers out of a complete profile.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { GenderOfPeltra, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { findOpenStep } from './steps';

const whole = {
  nickname: '小山',
  gender: GenderOfPeltra.GENDER_MALE,
  birthday: { year: 1999, month: 5, day: 1 },
  avatarUrl: '/a.jpg',
};

it.each([
  ['nickname', { nickname: '', gender: undefined }],
  ['gender', { gender: GenderOfPeltra.GENDER_UNSPECIFIED }],
  ['birthday', { birthday: {}, avatarUrl: '' }],
  ['avatarUpload', { avatarUrl: '' }],
  ['avatarPreview', {}],
])('goes on with %s', (step, missing) => {
  // `missing` is spread last, so it overrides `whole`. Rows with two gaps, such as nickname and
  // gender, prove that the earlier step wins.
  expect(findOpenStep(create(UserBaseProfileSchema, { ...whole, ...missing }))).toBe(step);
});
