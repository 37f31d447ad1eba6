/*
 * Runs `mergeConversations` on three loaded rows with the times 30, 20 and 10, and compares the
 * resulting ids, joined into one string, with the expected order.
 */
import { expect, it } from 'vitest';
import type { ChatConversation } from '#/platform/chat/chatTypes';
import { mergeConversations } from './mergeConversations';

const at = (id: string, time: number) => ({ id, lastMessage: { time } }) as ChatConversation;
const shown = [at('a', 30), at('b', 20), at('c', 10)];

// With `hasMore` the limit is the time of c, 10, so d at 5 is left out. Without it the limit is 0
// and d is kept.
it.each([
  { name: 'a new message moves its row up', changes: [at('c', 40)], rows: 'cab' },
  { name: 'a new conversation finds its place', changes: [at('d', 25)], rows: 'adbc' },
  { name: 'what was read stays where it is', changes: [at('b', 20)], rows: 'abc' },
  { name: 'a deleted one goes', changes: ['b'], rows: 'ac' },
  { name: 'an old one waits for its page', changes: [at('d', 5)], hasMore: true, rows: 'abc' },
  { name: 'an old one stands last when all are here', changes: [at('d', 5)], rows: 'abcd' },
])('$name', ({ changes, hasMore = false, rows }) => {
  // A bare id stands for a deletion and maps to undefined.
  const byId = new Map(
    changes.map((change) =>
      typeof change === 'string' ? ([change, undefined] as const) : ([change.id, change] as const),
    ),
  );
  const merged = mergeConversations(shown, byId, hasMore);
  expect(merged.map(({ id }) => id).join('')).toBe(rows);
});
