import { GenderOfPeltra, type UserBaseProfile } from '#/proto/gen/peltra/person_pb';

export const onboardingSteps = [
  'nickname',
  'gender',
  'birthday',
  'avatarUpload',
  'avatarPreview',
] as const;
export type OnboardingStep = (typeof onboardingSteps)[number];

/** The first step with missing data, so that a user who comes back continues there. */
export function findOpenStep({
  nickname,
  gender,
  birthday,
  avatarUrl,
}: UserBaseProfile): OnboardingStep {
  if (!nickname) return 'nickname';
  if (gender === GenderOfPeltra.GENDER_UNSPECIFIED) return 'gender';
  if (!birthday?.year) return 'birthday';
  return avatarUrl ? 'avatarPreview' : 'avatarUpload';
}
