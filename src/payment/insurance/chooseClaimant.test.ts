/*
 * Checks that the first person without insurance is proposed, or nobody.
 */
import { expect, it } from 'vitest';
import { chooseClaimant } from './chooseClaimant';

/**
 * The first and the last share a name and differ only in `cardNo`, so comparing names alone would
 * fail a case.
 */
const [mother, father, child] = [
  { name: '林小满', cardNo: '330****0021' },
  { name: '林大山', cardNo: '330****0014' },
  { name: '林小满', cardNo: '330****0048' },
];

it.each([
  ['the first', [mother, father], [], mother],
  ['the next one, when the first is insured', [mother, father], [mother], father],
  ['somebody of the same name', [mother, child], [mother], child],
  ['nobody, when all are insured', [mother, father], [father, mother], undefined],
  ['nobody, when nobody is stored', [], [], undefined],
])('proposes %s', (_, identities, insured, claimant) => {
  // Expects the very object from the list, not a copy.
  expect(chooseClaimant(identities, insured)).toBe(claimant);
});
