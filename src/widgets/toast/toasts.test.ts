import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  getToastState,
  hideLoadingToast,
  removeToast,
  showLoadingToast,
  showTextToast,
} from './toasts';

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

it('gives a second loading indicator its own ten seconds', () => {
  showLoadingToast({ message: '登录中...' });
  vi.advanceTimersByTime(6000);
  showLoadingToast();
  vi.advanceTimersByTime(6000);
  expect(getToastState().loading).toBe('用力加载中...');
  vi.advanceTimersByTime(4000);
  expect(getToastState().loading).toBeUndefined();
});

it("doesn't let the end of an older toast remove the newer one", () => {
  showTextToast('一');
  const older = getToastState().toast?.id ?? 0;
  showTextToast('二');
  removeToast(older);
  expect(getToastState().toast?.text).toBe('二');
});
