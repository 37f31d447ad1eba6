/*
 * Checks how view states are built from errors and from data. Errors go through the direct
 * conversion and through a rejected promise, which must agree on code and message. Paging and
 * emptiness are then checked on states made from messages, lists and maps.
 */
import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { ListFansResponseSchema } from '#/proto/gen/peltra/profile_pb';
import { ApiCallError, AppException, CodedException } from './errors';
import {
  failedViewStateFromError,
  isLastPage,
  isViewStateEmpty,
  mapViewStateData,
  newEmptyViewState,
  newSuccessViewState,
  wrapAsViewState,
} from './viewState';

// The code 86503 lets the server's message through even with status 500, while the code 7 gives
// way to a general text at 503. Status 0 is in neither the 4xx nor the 5xx range, so it gets the
// fallback.
test.each([
  [new ApiCallError(0, {}, '86502', 'refused'), '86502', '出错了，请稍后重试'],
  [new ApiCallError(503, {}, '7', 'x'), '7', '服务器异常'],
  [new ApiCallError(404, {}, '7', '没有这个俱乐部'), '7', '没有这个俱乐部'],
  [new ApiCallError(500, {}, '86503', '名额已满'), '86503', '名额已满'],
  [new CodedException('86504', '不支持的缓存策略'), '86504', '86504: 不支持的缓存策略'],
  [new AppException('活动不存在'), '86500', '活动不存在'],
  ['plain', '86500', 'plain'],
  [
    new DOMException('The quota has been exceeded.', 'QuotaExceededError'),
    '86500',
    '出错啦, 请重试',
  ],
  [
    new TypeError('Failed to fetch dynamically imported module: /clubs.js'),
    '86502',
    '出错了，请稍后重试',
  ],
])('%s is told with its code and in words', async (error, code, message) => {
  const failed = { state: 'failed', code, message, data: undefined };
  expect(failedViewStateFromError(error)).toMatchObject(failed);
  expect(await wrapAsViewState(Promise.reject(error))).toMatchObject(failed);
});

const page = (nextCursor?: string) =>
  newSuccessViewState(
    create(ListFansResponseSchema, nextCursor === undefined ? {} : { nextCursor }),
  );

test('tells the last page of a list', () => {
  // A plain list has no cursor field, so it doesn't count as a last page.
  expect([page('c2'), page(''), page(), newSuccessViewState(['a'])].map(isLastPage)).toEqual([
    false,
    true,
    true,
    false,
  ]);
  // The cursor is read from the mapped data, so mapping a page to a bare list loses it.
  expect(mapViewStateData(() => ['a'], page('')).hasCursor).toBe(false);
});

test('tells an empty result from a missing one', () => {
  const views = [newEmptyViewState(), newSuccessViewState([]), newSuccessViewState(new Map())];
  expect(views.every(isViewStateEmpty)).toBe(true);
  // A success without data is neither an empty list nor an empty map.
  expect(isViewStateEmpty(newSuccessViewState(undefined))).toBe(false);
});
