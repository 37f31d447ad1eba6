import { moodOf, mostVitality, type PetMood } from './petViews';

export type VitalityStarKind = 'default' | PetMood;

interface VitalityStarState {
  kind: VitalityStarKind;
  /** What the chosen food would add blinks. */
  isPreview: boolean;
}

/** `preview` is the vitality after a meal, 0 without one. */
export function listVitalityStars(value: number, preview = 0): VitalityStarState[] {
  return Array.from({ length: mostVitality }, (_, index) => {
    if (index < value) return { kind: moodOf(value), isPreview: false };
    if (index < preview) return { kind: moodOf(preview), isPreview: true };
    return { kind: 'default', isPreview: false };
  });
}
