import type { MessageInitShape } from '@bufbuild/protobuf';
import type { AddIdentityInfoRequestSchema } from '#/proto/gen/peltra/identity_pb';
import type { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';

export type IdentityKind = 'idCard' | 'passport';

interface Birthday {
  year: number;
  month: number;
  day: number;
}

/** What somebody has filled in so far. */
export interface IdentityInput {
  kind: IdentityKind;
  name: string;
  /** Of the document. */
  number: string;
  /** Only passports need it, as they need the birthday: an ID card's number tells both. */
  gender?: GenderOfPeltra;
  birthday?: Birthday;
}

export const emptyIdentity: IdentityInput = { kind: 'idCard', name: '', number: '' };

/** What the person is asked for while it is missing. */
export interface MissingTexts {
  name: Record<IdentityKind, string>;
  number: Record<IdentityKind, string>;
}

export const describeBirthday = ({ year, month, day }: Birthday) => `${year}-${month}-${day}`;

const [minInsuredAge, maxInsuredAge] = [1, 70];

/** The birthdays of those whom an insurance takes, and one between them to start from. */
export function findInsurableBirthdays(now: Date): Record<'min' | 'max' | 'middle', Date> {
  const yearsAgo = (years: number, days = 0) =>
    new Date(now.getFullYear() - years, now.getMonth(), now.getDate() + days);
  return {
    min: yearsAgo(maxInsuredAge + 1, 1),
    max: yearsAgo(minInsuredAge),
    middle: new Date(now.getFullYear() - 30, 0, 1),
  };
}

/** The first thing that is missing, in the order of the form; nothing once it can be sent. */
export function findMissingPart(input: IdentityInput, texts: MissingTexts): string | undefined {
  const { kind, name, number, gender, birthday } = input;
  const isPassport = kind === 'passport';
  if (!name.trim()) return texts.name[kind];
  if (isPassport && !gender) return '请选择性别';
  if (!number.trim()) return texts.number[kind];
  if (isPassport && !birthday) return '请填写出生日期';
  return undefined;
}

/** As the backend takes it. */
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
