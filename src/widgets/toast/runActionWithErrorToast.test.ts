/*
 * Rejects an action with different errors and checks the resulting toast, and that `onDone` runs
 * even when `onSuccess` doesn't.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { ApiCallError, AppException } from '#/data/errors';
import { runActionWithErrorToast } from './runActionWithErrorToast';
import { getToastState, showTextToast } from './toasts';

afterEach(() => vi.restoreAllMocks());

it.each([
  [new ApiCallError(0, {}, '86502', '没有网络'), 'before'],
  [new ApiCallError(400, {}, '86503', '名额已满'), '名额已满'],
  [new ApiCallError(500, {}, 'X', 'stack trace'), '服务器异常'],
  [new AppException('未获取到当前位置信息'), '未获取到当前位置信息'],
  [new TypeError('x is undefined'), '出错啦, 请重试'],
])('shows the right toast after %s', async (error, expected) => {
  // Errors other than `AppException` are logged, which would clutter the test output.
  vi.spyOn(console, 'error').mockReturnValue();
  // Makes silence visible: the network error in the first row must leave this toast in place,
  // while the others replace it.
  showTextToast('before');
  const onSuccess = vi.fn();
  const onDone = vi.fn();
  await runActionWithErrorToast(() => Promise.reject(error), { onSuccess, onDone });
  expect(getToastState().toast?.text).toBe(expected);
  expect(onSuccess).not.toHaveBeenCalled();
  expect(onDone).toHaveBeenCalledOnce();
});
