/*
 * Checks that links take the scheme of the first proxy, treat wss as https, and use http when the
 * scheme is missing or unknown.
 */
import { expect, test } from 'vitest';
import { originOf } from './reply.ts';

test.each([
  [undefined, 'http://peltra.example'],
  ['http', 'http://peltra.example'],
  ['https', 'https://peltra.example'],
  ['https, http', 'https://peltra.example'],
  ['wss', 'https://peltra.example'],
  ['javascript', 'http://peltra.example'],
])('behind a proxy on %s, links begin with %s', (scheme, origin) => {
  const headers = { host: 'peltra.example', 'x-forwarded-proto': scheme };
  expect(originOf({ headers })).toBe(origin);
});
