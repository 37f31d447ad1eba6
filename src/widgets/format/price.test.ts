/*
 * Checks the path from the backend's decimal text through whole fen to the shown text and the
 * payment check.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { DecimalSchema } from '#/proto/gen/types_pb';
import { formatYuan, isPayable, readFen } from './price';

// Empty text counts as zero and is payable; -3 is shown but not payable.
it.each([
  ['12.5', '12.50', true],
  // As a floating-point number this is 1998.9999999999998 fen.
  ['19.99', '19.99', true],
  ['', '0.00', true],
  ['-3', '-3.00', false],
  ['--', '--', false],
  ['Infinity', '--', false],
])('reads a price of "%s"', (value, text, canPay) => {
  const fen = readFen(create(DecimalSchema, { value }));
  expect([formatYuan(fen), isPayable(fen)]).toEqual([text, canPay]);
});
