/*
 * Checks from which numbers a shortened log can still continue without a gap.
 */
import { expect, test } from 'vitest';
import { EventLog } from './eventLogs.ts';

test('a long log drops its oldest events, and knows when a phone has missed them', () => {
  const log = new EventLog();
  expect(log.reachesBackTo(0)).toBe(true);
  for (let count = 0; count < 5000; count++) log.append({ kind: 'groupGone', groupId: 'g' });
  expect(log.lastSeq).toBe(5000);
  // 1500 events go at the 3001st and again at the 4501st, so 3001 is the oldest left.
  expect([0, 1000, 4000, 5000, 5001].map((seq) => log.reachesBackTo(seq))).toEqual([
    false,
    false,
    true,
    true,
    false,
  ]);
  expect(log.listAfter(4998).map(({ seq }) => seq)).toEqual([4999, 5000]);
  expect(log.listAfter(5000)).toEqual([]);
});
