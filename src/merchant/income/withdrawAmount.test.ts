/*
 * Runs the check on pairs of an amount and a balance; undefined means that the amount may be
 * withdrawn.
 */
import { expect, it } from 'vitest';
import { checkWithdrawAmount } from './withdrawAmount';

const illegal = '请输入合法金额';
const nothing = '提现金额需要大于0';
const tooFine = '小数不能超过2位';
const tooMuch = '不能超过可提现金额';

// The order of the checks shows in the results: "-5" is told apart from "5-" because only a
// leading minus is removed before parsing, and "0.001" is too fine rather than nothing since it
// has a digit above 0.
it.each([
  ['100', '100.00', undefined],
  ['100.00', '100', undefined],
  ['100.01', '100.00', tooMuch],
  ['0.07', '0.07', undefined],
  ['0.08', '0.07', tooMuch],
  ['2.19', '2.18', tooMuch],
  ['12.3', '12.30', undefined],
  ['12.', '12.30', undefined],
  ['12.345', '100', tooFine],
  ['0.001', '100', tooFine],
  ['0', '100', nothing],
  ['0.00', '0.00', nothing],
  ['-5', '100', nothing],
  ['1e2', '1000', illegal],
  ['0x10', '1000', illegal],
  ['5-', '1000', illegal],
  ['1,000', '1000', illegal],
  ['.', '1000', illegal],
  ['一百', '1000', illegal],
  ['1', '', illegal],
  ['99999999999999999999', '100', tooMuch],
])('an amount of %j out of %j: %s', (amount, balance, fault) => {
  expect(checkWithdrawAmount(amount, balance)).toBe(fault);
});
