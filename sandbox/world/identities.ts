import { IdentityType } from '#/proto/gen/peltra/identity_pb';
import type { Person } from './people.ts';

/** The identity document of a person who can be insured. The owner adds their own and those of family and friends. */
export interface Identity {
  id: string;
  ownerId: string;
  name: string;
  cardNo: string;
  cardType: IdentityType;
}

/** An insurance policy. It has a copy of the identity, which may change later. */
export interface Policy {
  id: string;
  participationId: string;
  insured: Pick<Identity, 'name' | 'cardNo' | 'cardType'>;
  /** The secret part of the file's URL. */
  fileKey: string;
  issuedAt: number;
}

const { ID_CARD, PASSPORT } = IdentityType;

/** For a person who often brings others along. */
const family: Omit<Identity, 'id' | 'ownerId'>[] = [
  { name: '林小满', cardNo: '330106199605213246', cardType: ID_CARD },
  { name: '欧阳若曦', cardNo: '33010620180601004X', cardType: ID_CARD },
  { name: 'Alexandra Montgomery-Lindqvist', cardNo: 'P48210937', cardType: PASSPORT },
];

export function createIdentities(people: readonly Person[]): Identity[] {
  const owner = people.find(({ nickname }) => nickname === '林小满');
  if (!owner) throw new Error('Nobody owns the identities');
  return family.map((identity, index) => ({
    ...identity,
    id: `identity-${owner.id}-${index + 1}`,
    ownerId: owner.id,
  }));
}
