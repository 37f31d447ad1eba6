/*
 * Tests when `WebPageViewModel` asks for consent, sends a request, changes the URL and reports a
 * slow page. Stubs replace the browser's globals, and fake timers make the ten seconds pass at
 * once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppShellService } from '#/services/appShell';
import { clearServices, registerService } from '#/services/locator';
import { WebPageViewModel } from './WebPageViewModel';

/**
 * Repeats the private constant of the view model, so the two must change together.
 */
const answerTimeoutMs = 10_000;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('navigator', { onLine: true });
  vi.stubGlobal('location', { origin: 'https://app.example' });
  // What a `no-cors` request to another server gives: `ok` is false, but the type `opaque` counts
  // as an answer.
  vi.stubGlobal('fetch', vi.fn().mockResolvedValue({ ok: false, type: 'opaque' }));
  const isOwnWebPage = (url: string) => url.startsWith('https://m.app.example');
  registerService(AppShellService, { isOwnWebPage } as AppShellService);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  clearServices();
});

// An own page never asks, even from outside. The last row waits for consent, so its state stays
// `init`.
test.each([
  ['https://m.app.example/a', true, false, 'https://m.app.example/a'],
  ['https://bank.example/sign', false, false, 'https://bank.example/sign'],
  ['http://bank.example/sign', false, false, 'https://bank.example/sign'],
  ['https://bank.example/sign', true, true, undefined],
])('%s, from outside: %s, asks first: %s', async (url, isFromOutside, asks, shown) => {
  const model = new WebPageViewModel(url, isFromOutside);
  model.onStart();
  // Moves the clock by nothing but lets the pending promises of `load` settle.
  await vi.advanceTimersByTimeAsync(0);
  expect(model.needsConsent).toBe(asks);
  expect(model.viewState).toMatchObject(shown ? { data: shown } : { state: 'init' });
  // A URL for signing may work only once.
  expect(fetch).toHaveBeenCalledTimes(model.isForeign ? 0 : 1);
  model.dispose();
});

test('marks a foreign page without an answer as late until it has loaded', async () => {
  const model = new WebPageViewModel('https://slow.example/', false);
  model.onStart();
  // At 9,999 ms the page still counts as loading. The next millisecond fires the timer.
  await vi.advanceTimersByTimeAsync(answerTimeoutMs - 1);
  expect(model).toMatchObject({ isLoading: true, isLate: false });
  await vi.advanceTimersByTimeAsync(1);
  expect(model).toMatchObject({ isLoading: false, isLate: true });
  model.handleFrameLoad();
  expect(model).toMatchObject({ isLoading: false, isLate: false });
  model.dispose();
});
