import { expect, it } from 'vitest';
import { keepCellphone } from './copiedNumbers';

it.each([
  ['138 1234 5678', '13812345678'],
  ['+86 138-1234-5678', '13812345678'],
  ['\u202d+86 138 1234 5678\u202c', '13812345678'],
  ['１３８ 1234 5678', '13812345678'],
  ['008613812345678', '13812345678'],
  // Pasted behind digits that were typed.
  ['138+86 138 1234 5678', '13812345678'],
  // One digit too many, and a landline with an extension.
  ['138123456789', '138123456789'],
  ['021-6139 1234-5678', '021613912345678'],
  // The rest of 13861234567 and 13800861234 while their beginning is corrected.
  ['861234567', '861234567'],
  ['00861234', '00861234'],
])('reads %s as %s', (copied, kept) => {
  expect(keepCellphone(copied)).toBe(kept);
});
