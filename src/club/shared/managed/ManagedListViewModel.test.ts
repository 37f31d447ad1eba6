/*
 * Checks how an editable list combines local edits, running requests and the edit mode. A small
 * subclass exposes the protected edits and holds back each page, so a test decides when and in
 * which order the answers arrive.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { ManagedListViewModel } from './ManagedListViewModel';

// `answer` runs all pending timers, which works only with fake ones.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/** Each request waits until the test answers it. */
class Names extends ManagedListViewModel<string> {
  /**
   * The resolvers in the order of the requests: index 0 is the first load, index 1 the next
   * request.
   */
  readonly requests: ((page: FetchedPage<string>) => void)[] = [];

  protected fetchPage(): Promise<FetchedPage<string>> {
    return new Promise((resolve) => this.requests.push(resolve));
  }

  async answer(request: number, ...items: string[]): Promise<void> {
    this.requests[request]?.({ items, nextCursor: '', total: items.length });
    await vi.runAllTimersAsync();
  }

  rename(from: string, to: string): void {
    this.editItems((name) => (name === from ? to : name));
  }

  remove(name: string): void {
    this.removeItems((one) => one === name);
  }
}

it('shows an edited item at once and ignores older answers', async () => {
  const names = new Names('c1');
  names.onStart();
  await names.answer(0, '老队员', '新手营');
  // Request 1 is still open when the rename happens. `editItems` finds the model busy and starts
  // request 2.
  names.refresh();
  names.rename('老队员', '元老');
  expect(names.viewState.data?.items).toEqual(['元老', '新手营']);
  // Request 1 was sent before the rename and still has the old name, so its answer must not reach
  // the screen.
  await names.answer(1, '老队员', '新手营');
  expect(names.viewState.data?.items).toEqual(['元老', '新手营']);
  await names.answer(2, '元老', '新手营');
  expect(names.isBusy).toBe(false);
});

it('stays in edit mode until the list is empty', async () => {
  const names = new Names('c1');
  names.onStart();
  await names.answer(0, '老队员', '新手营');
  names.toggleEditing();
  // One of two items is left, so the mode stays on; removing the second one ends it.
  names.remove('老队员');
  expect(names.isEditing).toBe(true);
  names.remove('新手营');
  expect(names.isEditing).toBe(false);
});

it('keeps its rows in edit mode when the user returns, also if the answer arrives later', async () => {
  const names = new Names('c1');
  names.onStart();
  await names.answer(0, '老队员');
  names.refreshOnReturn();
  // The mode starts while request 1 is running, so its answer meets `showNews` in edit mode and is
  // held back.
  names.toggleEditing();
  await names.answer(1, '新人', '老队员');
  expect(names.viewState.data?.items).toEqual(['老队员']);
  // Outside the edit mode, the next refresh may show the new row.
  names.toggleEditing();
  names.refreshOnReturn();
  await names.answer(2, '新人', '老队员');
  expect(names.viewState.data?.items).toEqual(['新人', '老队员']);
});
