import type { MessageInitShape } from '@bufbuild/protobuf';
import type { AddIdentityInfoRequestSchema } from '#/proto/gen/peltra/identity_pb';
import type { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';

export type IdentityKind = 'idCard' | 'passport';

interface Birthday {
  year: number;
  month: number;
  day: number;
}

/** The current values of the form. */
export interface IdentityInput {
  kind: IdentityKind;
  name: string;
  /** The number of the document. */
  number: string;
  /** Like `birthday`, only for passports: the number of an ID card contains both. */
  gender?: GenderOfPeltra;
  birthday?: Birthday;
}

export const emptyIdentity: IdentityInput = { kind: 'idCard', name: '', number: '' };

/** The messages for fields that are missing. */
export interface MissingTexts {
  name: Record<IdentityKind, string>;
  number: Record<IdentityKind, string>;
}

export const describeBirthday = ({ year, month, day }: Birthday) => `${year}-${month}-${day}`;

const [minInsuredAge, maxInsuredAge] = [1, 70];

/** The range of birthdays that an insurance accepts, and the first value of the picker. */
export function findInsurableBirthdays(now: Date): Record<'min' | 'max' | 'middle', Date> {
  const yearsAgo = (years: number, days = 0) =>
    new Date(now.getFullYear() - years, now.getMonth(), now.getDate() + days);
  return {
    min: yearsAgo(maxInsuredAge + 1, 1),
    max: yearsAgo(minInsuredAge),
    middle: new Date(now.getFullYear() - 30, 0, 1),
  };
}

/** The message for the first missing field, in the order of the form; undefined if nothing is missing. */
export function findMissingPart(input: IdentityInput, texts: MissingTexts): string | undefined {
  const { kind, name, number, gender, birthday } = input;
  const isPassport = kind === 'passport';
  if (!name.trim()) return texts.name[kind];
  if (isPassport && !gender) return '请选择性别';
  if (!number.trim()) return texts.number[kind];
  if (isPassport && !birthday) return '请填写出生日期';
  return undefined;
}

/** Converts the input for the request. */
export function describeDocument({
  kind,
  gender,
  birthday,
  ...input
}: IdentityInput): MessageInitShape<typeof AddIdentityInfoRequestSchema>['choice'] {
  const name = input.name.trim();
  const number = input.number.trim();
  return kind === 'idCard'
    ? { case: kind, value: { name, idCardNo: number } }
    : { case: kind, value: { name, passportNo: number, gender, birthday } };
}
