import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';

/** Personal data that the energy computation needs. */
export interface WorkoutBodyInfo {
  heightCentimeters: number;
  weightKilograms: number;
}

const usualBody: WorkoutBodyInfo = { heightCentimeters: 180, weightKilograms: 75 };

/** Uses default values for both fields if one is missing. */
export function profileBodyInfoFromProfile(profile: UserBaseProfile | undefined): WorkoutBodyInfo {
  if (!profile?.heightCentimeter || !profile.weightGram) return usualBody;
  return {
    heightCentimeters: profile.heightCentimeter,
    weightKilograms: profile.weightGram / 1000,
  };
}
