import { maxVitality, moodOf, type PetMood } from './petViews';

export type VitalityStarKind = 'default' | PetMood;

interface VitalityStarState {
  kind: VitalityStarKind;
  /** True for stars that the selected food would add. They blink. */
  isPreview: boolean;
}

/** `preview` is the vitality after the selected meal, or 0 without one. */
export function listVitalityStars(value: number, preview = 0): VitalityStarState[] {
  return Array.from({ length: maxVitality }, (_, index) => {
    if (index < value) return { kind: moodOf(value), isPreview: false };
    if (index < preview) return { kind: moodOf(preview), isPreview: true };
    return { kind: 'default', isPreview: false };
  });
}
