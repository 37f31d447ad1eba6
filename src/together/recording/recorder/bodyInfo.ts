import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';

/** What the figures of a workout depend on. */
export interface WorkoutBodyInfo {
  heightCentimeters: number;
  weightKilograms: number;
}

const usualBody: WorkoutBodyInfo = { heightCentimeters: 180, weightKilograms: 75 };

/** Half of it would fit nobody: whoever hasn't told both counts as usual. */
export function profileBodyInfoFromProfile(profile: UserBaseProfile | undefined): WorkoutBodyInfo {
  if (!profile?.heightCentimeter || !profile.weightGram) return usualBody;
  return {
    heightCentimeters: profile.heightCentimeter,
    weightKilograms: profile.weightGram / 1000,
  };
}
