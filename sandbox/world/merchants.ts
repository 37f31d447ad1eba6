import type { Person } from './people.ts';

/** The account to which an organiser's money goes. */
export interface Merchant {
  /** That of the person. */
  id: string;
  bankNo: string;
  /** By campaigns that the world no longer knows, in fen, as is what went to the bank. */
  earnedBefore: number;
  withdrawn: number;
}

export function createMerchants(people: readonly Person[]): Merchant[] {
  return people
    .filter(({ nickname }) => nickname === '陈屿')
    .map(({ id }) => ({
      id,
      bankNo: '6222****8816',
      earnedBefore: 8_652_350,
      withdrawn: 7_400_000,
    }));
}
