/*
 * Turns raw profile fields into short display texts, with an empty text for what isn't known.
 */
import { GenderOfPeltra, type UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { isValidDate } from '#/widgets/format/dateTime';
import { noValue } from '#/widgets/format/numbers';
import { readBirthday, toBirthday } from '../birthday';

/** Empty when the gender is unknown. */
export function describeGender(gender: GenderOfPeltra): string {
  if (gender === GenderOfPeltra.GENDER_MALE) return '男';
  if (gender === GenderOfPeltra.GENDER_FEMALE) return '女';
  return '';
}

export function describeBirthday(day: UserBaseProfile['birthday']): string {
  // Two failures are kept apart: a birthday that can't be read gives an empty text, one that reads
  // as an invalid date gives `noValue`.
  const date = readBirthday(day);
  if (!date) return '';
  if (!isValidDate(date)) return noValue;
  const { year, month, day: dayOfMonth } = toBirthday(date);
  return `${year}-${month}-${dayOfMonth}`;
}

export function describeBody(
  body: Pick<UserBaseProfile, 'heightCentimeter' | 'weightGram'>,
): string {
  // Zero counts as not set and drops out with its slash. 170 cm and 65,000 g give "170cm/65.0kg",
  // and 65,500 g alone gives "65.5kg".
  const kilograms = body.weightGram / 1000;
  const parts = [
    body.heightCentimeter > 0 && `${body.heightCentimeter}cm`,
    kilograms > 0 && `${Number.isInteger(kilograms) ? kilograms.toFixed(1) : kilograms}kg`,
  ];
  return parts.filter(Boolean).join('/');
}
