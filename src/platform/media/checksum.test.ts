/*
 * Compares readMd5 with the MD5 that Node computes for the same bytes.
 */
import { createHash } from 'node:crypto';
import { expect, it } from 'vitest';
import { readMd5 } from './checksum';

// No chunk, one chunk and three: 9,000,000 bytes exceed two chunks of 4 MiB.
it.each([0, 1000, 9_000_000])('computes the checksum of %i bytes', async (size) => {
  const content = new Uint8Array(size).map((_, index) => index % 251);
  const checksum = createHash('md5').update(content).digest('base64');
  expect(await readMd5(new Blob([content]))).toBe(checksum);
});
