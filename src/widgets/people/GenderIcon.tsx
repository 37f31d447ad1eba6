/*
 * Shows a 16-pixel icon with a Chinese text alternative for male and female, and returns null for
 * any other value of the enum.
 */
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import femaleUrl from '../assets/gender_female.svg';
import maleUrl from '../assets/gender_male.svg';

/** Renders nothing when the gender is not public. */
export function GenderIcon({ gender }: { gender: GenderOfPeltra }) {
  if (gender === GenderOfPeltra.GENDER_MALE) {
    return <img src={maleUrl} width={16} height={16} alt="男" />;
  }
  if (gender === GenderOfPeltra.GENDER_FEMALE) {
    return <img src={femaleUrl} width={16} height={16} alt="女" />;
  }
  return null;
}
