/*
 * Tests the toast store without its layer. The timer that ends a toast sits in the `Toast`
 * component, so toasts stay here until a test calls `removeToast`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  getToastState,
  hideLoadingToast,
  removeToast,
  showLoadFailure,
  showLoadingToast,
  showLoadingWhile,
  showTextToast,
} from './toasts';

// The store is shared by all tests in the file, so what the previous one left is cleared first.
beforeEach(() => {
  vi.useFakeTimers();
  hideLoadingToast();
  removeToast(getToastState().toast?.id ?? 0);
});
afterEach(() => {
  vi.useRealTimers();
});

it('keeps an error on the screen when the loading indicator is hidden after it', () => {
  showLoadingToast();
  showTextToast('验证码不正确');
  hideLoadingToast();
  expect(getToastState()).toMatchObject({ toast: { text: '验证码不正确' } });
  expect(getToastState().loading).toBeUndefined();
});

// At 12 seconds the first indicator's time is over, but the second has run for only 6. The last 4
// complete its ten.
it('gives a second loading indicator its own ten seconds', () => {
  showLoadingToast({ message: '登录中...' });
  vi.advanceTimersByTime(6000);
  showLoadingToast();
  vi.advanceTimersByTime(6000);
  expect(getToastState().loading).toBe('用力加载中...');
  vi.advanceTimersByTime(4000);
  expect(getToastState().loading).toBeUndefined();
});

// Awaiting `end` after the last second lets the promise callbacks run, which advancing the timers
// alone doesn't do.
it('shows the message of a running action without a timeout', async () => {
  const action = new Promise((resolve) => setTimeout(resolve, 60_000));
  const end = showLoadingWhile('提现中...', action);
  vi.advanceTimersByTime(59_000);
  expect(getToastState().loading).toBe('提现中...');
  vi.advanceTimersByTime(1000);
  await end;
  expect(getToastState().loading).toBeUndefined();
});

it("doesn't remove a newer toast when an older one ends", () => {
  showTextToast('一');
  const older = getToastState().toast?.id ?? 0;
  showTextToast('二');
  removeToast(older);
  expect(getToastState().toast?.text).toBe('二');
});

// `toBe` compares identity, so a new toast with the same text would fail.
it('shows one toast for loads that fail together', () => {
  showLoadFailure();
  const first = getToastState().toast;
  showLoadFailure();
  expect(getToastState().toast).toBe(first);
});

// The failure waits behind the visible toast and appears once that is removed. The second removal
// leaves nothing, so it was queued only once.
it('tells a failed load after another message', () => {
  // Looks up the id at each call, because the toast on the screen changes in between.
  const endToast = () => removeToast(getToastState().toast?.id ?? 0);
  showTextToast('提交成功');
  showLoadFailure();
  expect(getToastState().toast?.text).toBe('提交成功');
  endToast();
  expect(getToastState().toast?.text).toBe('接口异常');
  endToast();
  expect(getToastState().toast).toBeUndefined();
});
