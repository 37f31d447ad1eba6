import { IdentityType } from '#/proto/gen/peltra/identity_pb';
import type { Person } from './people.ts';

/** Somebody whom a person signs up and insures: themselves, their family, a friend. */
export interface Identity {
  id: string;
  ownerId: string;
  name: string;
  cardNo: string;
  cardType: IdentityType;
}

/** Keeps whom it insures, whatever becomes of the identity. */
export interface Policy {
  /** The number of the policy. */
  id: string;
  participationId: string;
  insured: Pick<Identity, 'name' | 'cardNo' | 'cardType'>;
  /** Whoever knows it may read the file. */
  fileKey: string;
  issuedAt: number;
}

const { ID_CARD, PASSPORT } = IdentityType;

/** Of the one who likes to bring others along. */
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
