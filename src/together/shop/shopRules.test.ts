/*
 * Checks the arithmetic of coins, bundles and price texts, with amounts as the strings that the
 * backend sends.
 */
import { expect, it } from 'vitest';
import { countAffordable, limitQuantity } from './mall/exchangeRules';
import { formatYuanPrice } from './recharge/priceText';
import { formatCoins, readCoins } from './shared/coinWallet';

const coins = (value: string) => readCoins({ value } as Parameters<typeof readCoins>[0]);

// Amounts are compared in hundredths: 12.6 coins are 1260, less than 1300. Whole numbers also give
// 30 / 10 = 3 for the sixth row, where 0.3 / 0.1 in floating point falls just below 3.
it.each([
  ['100', '30', 3],
  ['20', '30', 0],
  ['30', '30', 1],
  // Shown as 13 both, and yet too little.
  ['12.6', '13', 0],
  ['0.3', '0.1', 3],
  ['', '13', 0],
])('with %s coins, bundles of %s coins are affordable %i times', (balance, price, affordable) => {
  expect(countAffordable(coins(balance), coins(price))).toBe(affordable);
});

// In the last row, zero affordable bundles leave the quantity at 7 instead of forcing it to 0.
it.each([
  [3, 3, 3],
  [5, 3, 3],
  [1, 3, 1],
  [7, 0, 7],
])('limits %i bundles, with %i affordable, to %i', (quantity, affordable, limited) => {
  expect(limitQuantity(quantity, affordable)).toBe(limited);
});

it.each([
  ['12.5', '13'],
  ['12.49', '12'],
  ['', '0'],
  ['1280.00', '1280'],
  ['many', '--'],
])('shows a balance of "%s" as %s', (balance, text) => {
  expect(formatCoins(coins(balance))).toBe(text);
});

it('shows no number before the wallet has answered', () => {
  expect(formatCoins(undefined)).toBe('--');
});

// At most two zeros are cut after the point, so "0.000" stays whole.
it.each([
  ['6.00', '￥6'],
  ['6.0', '￥6'],
  ['6.50', '￥6.50'],
  ['6', '￥6'],
  ['600', '￥600'],
  ['0.000', '￥0.000'],
])('writes a price of "%s" as %s', (price, text) => {
  expect(formatYuanPrice(price)).toBe(text);
});
