/*
 * Covers the accepted spellings of a log-in code, with upper-case letters and further parameters,
 * and the rejection of a wrong host, a missing scheme or an empty token.
 */
import { expect, it } from 'vitest';
import { isLoginCode } from './loginCode';

it.each([
  ['peltra://login?token=abc', true],
  ['PELTRA://Login?from=web&token=a%2Fb', true],
  ['peltra://login?token=', false],
  ['peltra://login', false],
  ['peltra://logout?token=abc', false],
  ['https://evil.example/login?token=abc', false],
  ['login?token=abc', false],
  ['随便写的', false],
])('%s is a login code: %s', (text, expected) => {
  expect(isLoginCode(text)).toBe(expected);
});
