/*
 * Plays scripted quotes and answers through agreeOnQuote and checks both its result and the
 * amounts the person was asked about.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { DecimalSchema } from '#/proto/gen/types_pb';
import { agreeOnQuote } from './agreeOnQuote';

// Columns: name, successive quotes, answers, amounts shown, result. In the second row 139 is
// accepted, the check finds 69.5 and asks again, and the third quote confirms 69.5.
it.each<[string, (string | undefined)[], boolean[], string[], boolean]>([
  ['the amount still holds', ['139', '139.00'], [true], ['139'], true],
  ['a deadline has passed meanwhile', ['139', '69.5', '69.5'], [true, true], ['139', '69.5'], true],
  ['the new amount is too little', ['139', '69.5'], [true, false], ['139', '69.5'], false],
  ['the policy has ended meanwhile', ['69.5', undefined], [true], ['69.5'], false],
  ['there is no quote', [undefined], [], [], false],
])('%s', async (_, amounts, answers, expectedShown, isAgreed) => {
  const shown: string[] = [];
  const askQuote = async () => {
    const value = amounts.shift();
    return value === undefined ? undefined : { refundAmount: create(DecimalSchema, { value }) };
  };
  const isSure = async ({ refundAmount }: { refundAmount: { value: string } }) => {
    shown.push(refundAmount.value);
    // A question beyond the scripted answers counts as a no, which ends the loop.
    return answers.shift() ?? false;
  };
  expect(await agreeOnQuote(askQuote, isSure)).toBe(isAgreed);
  expect(shown).toEqual(expectedShown);
});
