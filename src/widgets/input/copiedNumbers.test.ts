import { expect, it } from 'vitest';
import { keepCellphone } from './copiedNumbers';

it.each([
  '138 1234 5678',
  '+86 138-1234-5678',
  '\u202d+86 138 1234 5678\u202c',
  '008613812345678',
  '13812345678',
])('keeps all digits of a copied %s, without the country code', (copied) => {
  expect(keepCellphone(copied)).toBe('13812345678');
});
