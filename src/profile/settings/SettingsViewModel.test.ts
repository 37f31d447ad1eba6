/*
 * Drives the tap counter with fake timers, just below and exactly at the allowed pause.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SettingsViewModel } from './SettingsViewModel';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it('shows the developer options after six taps without a pause, until the first tap after a pause', () => {
  const model = new SettingsViewModel();
  const tap = (count: number, pause: number) => {
    for (let index = 0; index < count; index += 1) {
      model.countTap();
      vi.advanceTimersByTime(pause);
    }
    return model.developerMode;
  };
  // Five taps are one too few. The sixth switches the mode on, and the 2000 ms after it reset the
  // count, so the next tap is number one and switches it off.
  expect(tap(5, 1900)).toBe(false);
  expect(tap(1, 2000)).toBe(true);
  expect(tap(1, 0)).toBe(false);
  expect(tap(8, 2000)).toBe(false);
});
