import type { MessageInitShape } from '@bufbuild/protobuf';
import type { AddIdentityInfoRequestSchema } from '#/proto/gen/peltra/identity_pb';
import type { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import {
  type Birthday,
  insurableAgeNotice,
  isInsurable,
  readBirthday,
} from '../shared/insurableAge';

export type IdentityKind = 'idCard' | 'passport';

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

/** The message for the first field that is missing or refused, in the order of the form; undefined if all are good. */
export function findProblem(
  input: IdentityInput,
  texts: MissingTexts,
  now: Date,
): string | undefined {
  const { kind, name, number, gender, birthday } = input;
  const isPassport = kind === 'passport';
  if (!name.trim()) return texts.name[kind];
  if (isPassport && !gender) return '请选择性别';
  if (!number.trim()) return texts.number[kind];
  if (isPassport && !birthday) return '请填写出生日期';
  const born = isPassport ? birthday : readBirthday(number.trim());
  return born && !isInsurable(born, now) ? insurableAgeNotice : undefined;
}

export type IdentityDocument = MessageInitShape<typeof AddIdentityInfoRequestSchema>['choice'];

/** Converts the input for the request. */
export function describeDocument({
  kind,
  gender,
  birthday,
  ...input
}: IdentityInput): IdentityDocument {
  const name = input.name.trim();
  const number = input.number.trim();
  return kind === 'idCard'
    ? { case: kind, value: { name, idCardNo: number } }
    : { case: kind, value: { name, passportNo: number, gender, birthday } };
}
