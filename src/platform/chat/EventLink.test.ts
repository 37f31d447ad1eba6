/*
 * Checks with fake timers that calling `renew` during a failing try makes the pause after that try
 * short again.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { RetryBackoff } from '../RetryBackoff';
import { EventLink, type EventLinkOwner } from './EventLink';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

it('tries again soon when the network comes back during a try that fails', async () => {
  const tries: number[] = [];
  const owner = {
    prepareHello: async () => {
      if (tries.push(Date.now()) === 10) link.renew();
    },
    endTry: () => {},
  } as unknown as EventLinkOwner;
  // Stays unused: `prepareHello` returns undefined, which ends a try before it opens a socket.
  const neverOpened = {} as typeof WebSocket;
  const link = new EventLink('ws://chat.test', neverOpened, new RetryBackoff(), owner);
  link.start();
  await vi.advanceTimersByTimeAsync(120_000);
  link.end();
  const pauses = tries.slice(1).map((time, index) => time - (tries[index] ?? 0));
  // Index 8 is the pause before the tenth try, index 9 the one after it.
  expect(pauses[8]).toBeGreaterThan(2000);
  expect(pauses[9]).toBeLessThan(300);
});
