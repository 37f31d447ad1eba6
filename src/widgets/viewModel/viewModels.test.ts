/*
 * Drives the view models through loads, paging, refreshes and removals, and checks the visible
 * state after each step. `Numbers` holds every request open until a test answers it by its number,
 * so answers can arrive late, out of order or as errors. Fake timers hold back notifications and
 * toasts until a test advances the clock. Most tests begin with `startNumbers`, which uses up
 * request 0, so their own requests count from 1.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiCallError, ErrorCode } from '#/data/errors';
import { getToastState, removeToast } from '../toast/toasts';
import { BaseViewModel } from './BaseViewModel';
import { CursorPagedViewModel, type FetchedPage } from './CursorPagedViewModel';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

it('notifies in a later task, once for all changes, and never after disposal', () => {
  const model = new BaseViewModel();
  const listener = vi.fn();
  model.subscribe(listener);

  model.notify();
  model.notify();
  expect(listener).not.toHaveBeenCalled();
  vi.runAllTimers();
  expect(listener).toHaveBeenCalledTimes(1);

  // Disposal falls between the change and its notification, so the pending one must be dropped and
  // the count stays at 1.
  model.notify();
  model.dispose();
  vi.runAllTimers();
  expect(listener).toHaveBeenCalledTimes(1);
});

it('disposes tracked objects once, also those added after its own disposal', () => {
  const model = new BaseViewModel();
  const early = vi.fn();
  const late = { dispose: vi.fn() };
  model.track(early);
  model.dispose();
  model.dispose();
  // The model is already disposed here, so tracking must dispose the newcomer itself; no later
  // call would do it.
  model.track(late);
  expect(early).toHaveBeenCalledTimes(1);
  expect(late.dispose).toHaveBeenCalledTimes(1);
});

const noNetwork = new ApiCallError(0, {}, ErrorCode.network, 'unreachable');

/** Each request waits until the test answers it. */
class Numbers extends CursorPagedViewModel<number> {
  protected override readonly pageSize = 2;
  readonly cursors: string[] = [];
  /**
   * Has the same order as `cursors`: the request at index 1 asked for `cursors[1]` and is settled
   * by `answers[1]`.
   */
  private readonly answers: ((outcome: FetchedPage<number> | Error) => void)[] = [];

  protected fetchPage(cursor: string): Promise<FetchedPage<number>> {
    this.cursors.push(cursor);
    return new Promise((resolve, reject) => {
      this.answers.push((outcome) =>
        outcome instanceof Error ? reject(outcome) : resolve(outcome),
      );
    });
  }

  /** Replaces the given items by the new answers of the backend. */
  change(changes: Map<number, Promise<number | undefined>>): Promise<void> {
    return this.replaceItems(
      (item) => changes.has(item),
      async (item) => changes.get(item),
    );
  }

  remove(number: number): void {
    this.removeItems((item) => item === number);
  }

  /**
   * Settles one request, then runs the timers, so that state and follow-up requests are in place
   * when the promise resolves. A number that was not requested yet is ignored silently, so a wrong
   * index shows up only in later expectations.
   */
  async answer(request: number, outcome: FetchedPage<number> | Error): Promise<void> {
    this.answers[request]?.(outcome);
    await vi.runAllTimersAsync();
  }
}

async function startNumbers(): Promise<Numbers> {
  const model = new Numbers();
  model.reloadViewState();
  // Leaves items 1 and 2 of a total of 3, with cursor `b` for the next page.
  await model.answer(0, { items: [1, 2], nextCursor: 'b', total: 3 });
  return model;
}

it('appends the next page, asks for it once, and ends after the last', async () => {
  const model = await startNumbers();
  // The second call comes while page `b` is still loading and must not send another request. The
  // cursors at the end prove it: one `''` and one `b`.
  model.loadNextPage();
  model.loadNextPage();
  expect(model.viewState.data).toMatchObject({ items: [1, 2], loadingMore: true });

  await model.answer(1, { items: [3], nextCursor: '' });
  expect(model.viewState.data).toMatchObject({ items: [1, 2, 3], loadingMore: false });
  expect(model.hasMore).toBe(false);

  // The empty cursor marks the end, so this call resolves without a request.
  await model.loadNextPage();
  expect(model.cursors).toEqual(['', 'b']);
});

it('removes an item, and repeats a request that was running meanwhile', async () => {
  const model = await startNumbers();
  model.loadNextPage();
  // Page `b` was requested before the removal, so its answer may no longer fit the list. Answer 1
  // is dropped, total 3 included, and the same cursor is requested again as request 2.
  model.remove(1);
  expect(model.viewState.data).toMatchObject({ items: [2], total: 2 });
  await model.answer(1, { items: [3], nextCursor: '', total: 3 });
  expect(model.viewState.data).toMatchObject({ items: [2], total: 2 });
  await model.answer(2, { items: [3], nextCursor: '', total: 2 });
  expect(model.viewState.data).toMatchObject({ items: [2, 3], total: 2, loadingMore: false });
  expect(model.cursors).toEqual(['', 'b', 'b']);

  // The same rule holds for a refresh: answer 3 still contains the removed 2, so it is dropped and
  // only answer 4 is shown.
  model.refresh();
  model.remove(2);
  await model.answer(3, { items: [2, 3], nextCursor: '', total: 2 });
  await model.answer(4, { items: [3], nextCursor: '', total: 1 });
  expect(model.viewState.data).toMatchObject({ items: [3], total: 1 });
});

it('keeps the items when a later page fails, and can load that page again', async () => {
  const model = await startNumbers();
  model.loadNextPage();
  await model.answer(1, noNetwork);
  expect(model.viewState.data).toMatchObject({ items: [1, 2], loadFailed: true });

  // A failed page leaves the cursor at `b`, so the next call repeats that page.
  model.loadNextPage();
  await model.answer(2, { items: [3], nextCursor: '' });
  expect(model.cursors).toEqual(['', 'b', 'b']);
  expect(model.viewState.data).toMatchObject({ items: [1, 2, 3], loadFailed: false });
});

it('reloads from the first page, replaces the items and drops older answers', async () => {
  const model = await startNumbers();
  model.loadNextPage();
  model.reloadViewState({ showLoading: false });
  // The reload is answered before the older page request. Answer 1 then arrives last and must not
  // append 3 to the new list.
  await model.answer(2, { items: [9], nextCursor: 'z' });
  await model.answer(1, { items: [3], nextCursor: 'c' });
  expect(model.cursors).toEqual(['', 'b', '']);
  expect(model.viewState.data).toMatchObject({ items: [9], nextCursor: 'z' });
});

it('shows news on return only until the second page is requested', async () => {
  const model = await startNumbers();
  model.refreshOnReturn();
  await model.answer(1, { items: [0, 1], nextCursor: 'a' });
  expect(model.viewState.data?.items).toEqual([0, 1]);

  model.refreshOnReturn();
  // Requesting the second page makes the running refresh obsolete. Answer 2 is dropped, while
  // answer 3 for cursor `a` is appended to 0 and 1. The calls to `refreshOnReturn` after this line
  // send nothing.
  model.loadNextPage();
  model.refreshOnReturn();
  await model.answer(2, { items: [9, 0], nextCursor: 'z' });
  await model.answer(3, { items: [2], nextCursor: '' });
  model.refreshOnReturn();
  expect(model.viewState.data?.items).toEqual([0, 1, 2]);
  expect(model.cursors).toEqual(['', '', '', 'a']);
});

it('keeps the list when a refresh fails, with a toast only if the user asked for it', async () => {
  const model = await startNumbers();
  // The same failure is told twice, first for a quiet refresh and then for one by the user. Only
  // the second may leave a toast, and neither may touch the items or the cursor.
  model.refreshQuietly();
  model.answer(1, noNetwork);
  await vi.advanceTimersByTimeAsync(1);
  expect(getToastState().toast).toBeUndefined();
  model.refresh();
  model.answer(2, noNetwork);
  await vi.advanceTimersByTimeAsync(1);
  expect(model.viewState.data).toMatchObject({ items: [1, 2], nextCursor: 'b', loadFailed: false });
  expect(getToastState().toast?.text).toContain('出错了');
});

it('tells each failed load of some lists by a toast, except quiet ones', async () => {
  class ToldNumbers extends Numbers {
    protected override readonly hasFailureToast = true;
  }
  const model = new ToldNumbers();
  const fail = async (request: number) => {
    // Removes the toast of the previous failure, so that the text read below can come only from
    // this request.
    removeToast(getToastState().toast?.id ?? 0);
    await model.answer(request, noNetwork);
    return getToastState().toast?.text;
  };
  // Without items, the failure shows both the failed state and the toast. The later failures keep
  // item 1 and differ only in the toast.
  model.reloadViewState();
  expect(await fail(0)).toBe('接口异常');
  expect(model.viewState.state).toBe('failed');
  model.reloadViewState();
  await model.answer(1, { items: [1], nextCursor: 'b' });
  model.loadNextPage();
  expect(await fail(2)).toBe('接口异常');
  model.refresh();
  expect(await fail(3)).toBe('接口异常');
  model.refreshQuietly();
  expect(await fail(4)).toBeUndefined();
  expect(model.viewState.data?.items).toEqual([1]);
});

it('replaces, removes or keeps changed items, also while the next page loads', async () => {
  const model = await startNumbers();
  model.loadNextPage();
  // An answer of 10 replaces 1, and `undefined` removes 2. Unlike `remove` above, this doesn't
  // repeat the running page request: `b` is asked for once, and its item 3 lands behind 10.
  const isChanged = model.change(
    new Map<number, Promise<number | undefined>>([
      [1, Promise.resolve(10)],
      [2, Promise.resolve(undefined)],
    ]),
  );
  await vi.runAllTimersAsync();
  await isChanged;
  expect(model.viewState.data).toMatchObject({ items: [10], loadingMore: true });

  await model.answer(1, { items: [3], nextCursor: '' });
  // A rejected answer keeps the old item, so 3 stays.
  await model.change(new Map([[3, Promise.reject(noNetwork)]]));
  expect(model.viewState.data).toMatchObject({ items: [10, 3], loadingMore: false });
  expect(model.cursors).toEqual(['', 'b']);
});

it('shows the error when there are no items to keep', async () => {
  const model = new Numbers();
  model.reloadViewState();
  // With the first page still on its way there is no cursor to continue from, so the state must
  // stay `loading`.
  model.loadNextPage();
  expect(model.viewState.state).toBe('loading');
  await model.answer(0, noNetwork);
  expect(model.viewState).toMatchObject({ state: 'failed', code: ErrorCode.network });

  // A model that never loaded a first page reports an error text instead of requesting a page.
  const untouched = new Numbers();
  await untouched.loadNextPage();
  expect(untouched.viewState.message).toBe('列表原始数据为空');
});
