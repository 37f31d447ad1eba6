/*
 * Runs `keepScreenOn` against a fake page and a fake wake lock, from the first request through
 * hiding and showing to the final release. The fake `request` records each lock that it hands out,
 * so the test can count both the locks still held and all those ever requested.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { keepScreenOn } from './keepScreenOn';

afterEach(() => vi.unstubAllGlobals());

it('requests the lock again after each return, and releases it at the end', async () => {
  const locks: { released: boolean; release: () => Promise<void> }[] = [];
  const request = async () => {
    const lock = {
      released: false,
      release: async () => {
        lock.released = true;
      },
    };
    locks.push(lock);
    return lock;
  };
  const page = Object.assign(new EventTarget(), { visibilityState: 'visible' });
  vi.stubGlobal('document', page);
  vi.stubGlobal('navigator', { wakeLock: { request } });
  const countHeld = () => locks.filter(({ released }) => !released).length;
  const show = (visibilityState: string) => {
    page.visibilityState = visibilityState;
    // Browsers release the lock when the page is hidden.
    if (visibilityState === 'hidden') for (const lock of locks) lock.released = true;
    page.dispatchEvent(new Event('visibilitychange'));
  };

  const letRest = keepScreenOn();
  await vi.waitFor(() => expect(countHeld()).toBe(1));
  show('hidden');
  expect(countHeld()).toBe(0);
  show('visible');
  await vi.waitFor(() => expect(countHeld()).toBe(1));
  letRest();
  await vi.waitFor(() => expect(countHeld()).toBe(0));
  show('hidden');
  show('visible');
  // One lock from the start and one from the first return. The last `show('visible')` adds none,
  // since `letRest` has aborted the listener.
  expect(locks).toHaveLength(2);
});
