/*
 * Runs `Navigator` against a simulated browser history and checks that the stack, the address, the
 * results and the guards agree. `openApp` installs the globals of a `Browser` and starts a new
 * navigator on them. Calling it again with the same `Browser` acts as a reload, since the entries
 * survive. Moves arrive by timer, so the tests wait with `settle` or `vi.waitFor` before they rely
 * on the history.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { Navigator } from './navigator';
import { requireExtra, requireTexts } from './routeArgs';
import type { AnyRouteDef } from './routeDef';

interface Entry {
  state: unknown;
  url: string;
}

/** Simulates the browser's history. As there, moves are asynchronous. */
class Browser {
  entries: Entry[];
  index = 0;
  /**
   * Counts the moves that reached an entry, whether the app or the person made them. Tests use it
   * to prove that no extra move took place.
   */
  travels = 0;
  /** How often the browser has stopped all requests of the page. */
  stops = 0;
  travelMs = 0;
  /** False in older browsers, which can only count steps. */
  hasKeys = true;
  /** Chromium then fires no events. */
  isOpeningWindow = false;
  /** Where the app is going. */
  private ahead: number | undefined;
  private listener: ((event: { state: unknown }) => void) | undefined;

  constructor(url: string) {
    this.entries = [{ state: null, url }];
  }

  /** Starts the app again in the same browser tab. */
  open(): void {
    const browser = this;
    const url = new URL(this.url, 'http://peltra.test');
    vi.stubGlobal('window', {
      location: url,
      get navigation() {
        return browser.hasKeys ? browser.navigation : undefined;
      },
      // Holds one listener and ignores the event's name. After a reload, the new navigator's
      // listener replaces the old one, so the old navigator hears of no further moves.
      addEventListener: (_: string, listener: Browser['listener']) => {
        browser.listener = listener;
      },
    });
    vi.stubGlobal('history', {
      get state() {
        return browser.entries[browser.index]?.state;
      },
      pushState(state: unknown, _: string, address: string) {
        // Drops the entries ahead, as a browser does on a push. `replaceState` keeps them, which
        // is why a test can still go forward to a stack that is gone.
        browser.entries.splice(browser.index + 1, Infinity, { state, url: address });
        browser.index += 1;
      },
      replaceState(state: unknown, _: string, address: string) {
        browser.entries[browser.index] = { state, url: address };
      },
      go: (steps: number) => this.goForApp(steps),
    });
  }

  /** Resolves when the browser is there. */
  go(steps: number): Promise<void> {
    return new Promise((resolve) => {
      setTimeout(() => {
        const before = this.entries[this.index];
        const entry = this.entries[this.index + steps];
        // A step beyond either end does nothing, and its promise stays pending. Tests therefore
        // mustn't await such a step.
        if (!entry) return;
        this.index += steps;
        this.ahead = undefined;
        this.travels += 1;
        resolve();
        // Entries from links in a frame are the same object, so a step between them fires no
        // event. The listener gets a clone of the state, so it can't change the stored entry
        // through the event.
        if (entry !== before && !this.isOpeningWindow)
          this.listener?.({ state: structuredClone(entry.state) });
      }, this.travelMs);
    });
  }

  /** A link in a frame adds an entry, but the page is the same. */
  followLinkInFrame(): void {
    const entry = this.entries[this.index];
    if (entry) this.entries.splice(this.index + 1, Infinity, entry);
    this.index += 1;
  }

  /** The system's back button. Like Chromium, counts from where the app is going, and stops the page if it is there. */
  pressBack(): void {
    // `ahead` is set only while a move of the app is under way. If the app goes from index 1 to 2,
    // the target is 1, which is where the browser still is: it stays there and counts a stop. At
    // rest on index 2, the target is also 1, and the browser goes back.
    const target = (this.ahead ?? this.index) - 1;
    if (target === this.index) this.stops += 1;
    else void this.go(-1);
  }

  get url(): string {
    return this.entries[this.index]?.url ?? '';
  }

  private goForApp(steps: number): Promise<void> {
    this.ahead = this.index + steps;
    return this.go(steps);
  }

  /** Knows one entry for each page, without the steps in its frames. */
  private get navigation() {
    // The set merges the repeated entries of a frame. With the entries A, B, C, D, D, D and index
    // 5, the current page is number 3, and C is one step back. `traverseTo` then goes from 5 to 2,
    // three entries at once.
    const pages = [...new Set(this.entries)];
    return {
      currentEntry: { index: pages.indexOf(this.entries[this.index] as Entry) },
      entries: () => pages.map((key) => ({ key })),
      traverseTo: (key: Entry) => ({
        finished: this.goForApp(this.entries.indexOf(key) - this.index),
      }),
    };
  }
}

const page = async () => ({ default: () => null });
/**
 * The tests rely on the differences: `/a` takes no arguments, `/b` reads an `id` from the query,
 * and `/dialog` needs an object that the address can't hold. One test refers to `routes[2]`, so
 * the order matters.
 */
const routes: AnyRouteDef[] = [
  { prefix: '/', name: '/', page, readArgs: ({ query }) => query.get('tabIndex') },
  { prefix: '/', name: 'a', page },
  { prefix: '/', name: 'b', page, readArgs: ({ query }) => requireTexts(query, 'id') },
  { prefix: '', name: '/dialog', page, translucent: true, readArgs: requireExtra },
  { prefix: '', name: '/unauth', page },
];

async function openApp(
  browser: Browser,
  redirect = async (_: string): Promise<string | undefined> => undefined,
) {
  browser.open();
  const navigator = new Navigator();
  await navigator.start({ routes, redirect, initialLocation: '//?tabIndex=0' });
  const locations = () => navigator.getPages().map(({ state }) => state.location);
  // Compares the stack and the address in one assertion and repeats it until both match, because
  // the stack changes first and the history follows later.
  const settle = (expected: string[], url: string) =>
    vi.waitFor(() => expect([locations(), browser.url]).toEqual([expected, url]));
  return { navigator, locations, settle };
}

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it('returns results to the openers of all closed pages', async () => {
  const { navigator, settle } = await openApp(new Browser('/'));
  const results = [navigator.pushLocation('/a'), navigator.pushLocation('/b?id=1')];
  // Closes `/b` to open `/a` in its place, so the opener of `/b` gets `undefined` while the new
  // page has its own promise.
  const replaced = navigator.replaceLocation('/a');
  expect(await results[1]).toBe(undefined);

  expect(await navigator.popPagesWithResult('done')).toBe(true);
  expect(await replaced).toBe('done');
  // Only `/a` is left above the main page, so three are too many. `/a` still closes with the
  // result, the main page stays, and the answer is false.
  expect(await navigator.popPagesWithResult('more', 3)).toBe(false);
  expect(await results[0]).toBe('more');
  await settle(['//?tabIndex=0'], '/?tabIndex=0');

  const closed = [navigator.pushLocation('/a'), navigator.pushOverlay('a sheet')];
  await navigator.popAllAndGo('/unauth');
  expect(await Promise.all(closed)).toEqual([undefined, undefined]);
  await settle(['/unauth'], '/unauth');
});

it('returns the result of a page on every way out', async () => {
  const browser = new Browser('/');
  const { navigator, settle } = await openApp(browser);
  const choose = async (choice: string) => {
    const answer = navigator.pushLocation('/a');
    await settle(['//?tabIndex=0', '/a'], '/a');
    navigator.setStandingResult(navigator.getPages().at(-1)?.id ?? 0, () => choice);
    // The promise is wrapped in an object because an async function waits for a promise that it
    // returns. Without the wrapper, `await choose(...)` would hang until the page closes, which
    // happens only afterwards.
    return { answer };
  };
  const first = await choose('by system back');
  browser.go(-1);
  expect(await first.answer).toBe('by system back');
  // A result passed when popping wins over the standing one.
  const second = await choose('unsure');
  navigator.popPagesWithResult('sure');
  expect(await second.answer).toBe('sure');
  const third = await choose('by a button');
  navigator.popOrGoHome();
  expect(await third.answer).toBe('by a button');
});

it('keeps the order of navigations, however long a redirect takes', async () => {
  let delay = 30;
  const { navigator, settle } = await openApp(new Browser('/'), async () => {
    // Each redirect takes 10 ms less than the one before it, so a later navigation would overtake
    // an earlier one if they didn't wait for each other.
    delay -= 10;
    await new Promise((resolve) => setTimeout(resolve, delay));
    return undefined;
  });
  navigator.pushLocation('/a');
  navigator.pushLocation('/b?id=1');
  await settle(['//?tabIndex=0', '/a', '/b?id=1'], '/b?id=1');
});

it('follows the browser back and forward where possible', async () => {
  const browser = new Browser('/');
  const { navigator, settle } = await openApp(browser);
  const answer = navigator.pushLocation('/dialog', 'sure?');
  await settle(['//?tabIndex=0', '/dialog'], '/dialog');
  browser.go(-1);
  expect(await answer).toBe(undefined);
  browser.go(1); // the question is lost, so the dialog stays away
  await settle(['//?tabIndex=0'], '/?tabIndex=0');

  navigator.pushLocation('/a');
  navigator.pushLocation('/b?id=1');
  await settle(['//?tabIndex=0', '/a', '/b?id=1'], '/b?id=1');
  browser.go(-2);
  await settle(['//?tabIndex=0'], '/?tabIndex=0');
  browser.go(2);
  await settle(['//?tabIndex=0', '/a', '/b?id=1'], '/b?id=1');

  await navigator.popAllAndGo('/unauth');
  await settle(['/unauth'], '/unauth');
  browser.travels = 0;
  browser.go(1); // what lies ahead belongs to a stack that is gone
  // One travel is the person's step forward, the other is the app's return. Without this wait, the
  // next check could pass before the browser has moved at all.
  await vi.waitFor(() => expect(browser.travels).toBe(2));
  await settle(['/unauth'], '/unauth');
});

it('lets a guarded page stay when the person goes back', async () => {
  const browser = new Browser('/');
  const { navigator, settle } = await openApp(browser);
  navigator.pushLocation('/a');
  await settle(['//?tabIndex=0', '/a'], '/a');
  const onBack = vi.fn();
  const release = navigator.guardBack(navigator.getPages()[1]?.id ?? 0, onBack);
  browser.go(-1);
  await vi.waitFor(() => expect(onBack).toHaveBeenCalledOnce());
  // The stack keeps `/a`, but the address is that of the main page until the app has gone forward
  // again. `HistoryMirror` waits until 300 ms after the person's step before it does so.
  await settle(['//?tabIndex=0', '/a'], '/a');
  release();
  browser.go(-1);
  await settle(['//?tabIndex=0'], '/?tabIndex=0');
});

it('asks the newest guard on each way back, and a panel only for the system back button', async () => {
  const browser = new Browser('/');
  const { navigator, settle } = await openApp(browser);
  navigator.pushLocation('/a');
  await settle(['//?tabIndex=0', '/a'], '/a');
  const { id = 0 } = navigator.getPages()[1] ?? {};
  const calls: string[] = [];
  const removeForm = navigator.guardBack(id, () => calls.push('form'));
  const removePanel = navigator.guardBack(id, () => calls.push('panel'), { isForSystemBack: true });

  // The panel is the newer guard but is registered for the system's back button only, so
  // `leavePage` skips it and asks the form. The step back in the browser then asks the panel.
  expect(navigator.leavePage(id)).toBe(false);
  browser.go(-1);
  await vi.waitFor(() => expect(calls).toEqual(['form', 'panel']));
  removePanel();
  browser.go(-1);
  await vi.waitFor(() => expect(calls).toEqual(['form', 'panel', 'form']));
  removeForm();
  // The second tap comes before the first one has closed the page.
  navigator.leavePage(id);
  expect(navigator.leavePage(id)).toBe(true);
  await settle(['//?tabIndex=0'], '/?tabIndex=0');
});

it('closes the question whether to leave when the page is saved', async () => {
  const browser = new Browser('/');
  const { navigator, settle } = await openApp(browser);
  const answer = navigator.pushLocation('/a');
  await settle(['//?tabIndex=0', '/a'], '/a');
  const { id = 0 } = navigator.getPages()[1] ?? {};
  const questions: unknown[] = [];
  const guard = () =>
    navigator.guardBack(id, async () => {
      // The question opens a moment after the guard was called. The navigator must still treat the
      // dialog as belonging to this guard, since `release` is expected to close it.
      await Promise.resolve();
      questions.push(await navigator.pushLocation('/dialog', 'leave?'));
    });
  const ask = async () => {
    navigator.leavePage(id);
    // Leaving twice must open one question only; the expected stack holds a single `/dialog`.
    navigator.leavePage(id);
    await settle(['//?tabIndex=0', '/a', '/dialog'], '/dialog');
  };
  const release = guard();
  await ask();
  // Some pages stay open after they are saved.
  release();
  await settle(['//?tabIndex=0', '/a'], '/a');
  guard();
  await ask();
  await navigator.closePage(id, 'saved');
  expect(await answer).toBe('saved');
  // Both questions were closed without an answer, the first by releasing the guard and the second
  // by closing the page itself.
  expect(questions).toEqual([undefined, undefined]);
  await settle(['//?tabIndex=0'], '/?tabIndex=0');
});

it('closes a finished page after the page above it', async () => {
  const { navigator, settle } = await openApp(new Browser('/'));
  const answer = navigator.pushLocation('/a');
  void navigator.pushOverlay('a call');
  // The overlay has no location of its own and repeats that of the page beneath, so `/a` appears
  // twice.
  await settle(['//?tabIndex=0', '/a', '/a'], '/a');
  const [, { id = 0 } = {}, above] = navigator.getPages();
  await navigator.closePage(id, 'saved');
  // `/a` is finished but lies under the overlay, so all three pages stay until that one closes.
  // Its result is kept until then.
  expect(navigator.getPages()).toHaveLength(3);
  navigator.leavePage(above?.id ?? 0);
  // The answer comes a moment later, and must not close the page beneath.
  void navigator.closePage(id);
  expect(await answer).toBe('saved');
  await settle(['//?tabIndex=0'], '/?tabIndex=0');
});

it.each([
  ['the second page', '/a'],
  ['a higher page', '/a', '/b?id=1'],
])(
  'goes on with the requests of %s when the person goes back twice at once',
  async (_, ...above) => {
    const browser = new Browser('/');
    const { navigator, settle } = await openApp(browser);
    for (const location of above) navigator.pushLocation(location);
    const stack = ['//?tabIndex=0', ...above];
    const url = above.at(-1) ?? '';
    await settle(stack, url);
    // The second press comes from within the first answer, before the app goes forward to restore
    // its entry. If the app were already on its way, `pressBack` would count a stop. The pause in
    // `HistoryMirror` prevents that.
    const onBack = vi.fn().mockImplementationOnce(() => browser.pressBack());
    navigator.guardBack(navigator.getPages().at(-1)?.id ?? 0, onBack);
    browser.pressBack();
    await vi.waitFor(() => expect(onBack).toHaveBeenCalledTimes(2));
    await settle(stack, url);
    // Both cases end at index 2, although the first has only two pages: while its page is guarded,
    // the app keeps an additional entry.
    await vi.waitFor(() => expect(browser.index).toBe(2));
    expect(browser.stops).toBe(0);
  },
);

it.each([
  ['is slow', { travelMs: 3000 }],
  ['can only count steps', { hasKeys: false }],
])(
  'closes one page for each way back after links in a frame, also if the browser %s',
  async (_, kind) => {
    vi.useFakeTimers();
    const browser = Object.assign(new Browser('/'), kind);
    const { navigator, locations } = await openApp(browser);
    for (const location of ['/a', '/b?id=1', '/b?id=2']) navigator.pushLocation(location);
    await vi.runAllTimersAsync();
    // Three pushes have led to index 3, and the two links lead to index 5. The last three entries
    // are then the same object.
    for (let links = 0; links < 2; links += 1) browser.followLinkInFrame();

    navigator.popPagesWithResult();
    // At this point, the slow browser with its 3000 ms hasn't moved yet. The one that only counts
    // steps has needed three single steps to leave the repeated entries, two of which ended by the
    // 500 ms timeout.
    await vi.advanceTimersByTimeAsync(2000);
    expect(locations()).toEqual(['//?tabIndex=0', '/a', '/b?id=1']);
    browser.pressBack();
    await vi.runAllTimersAsync();
    expect([locations(), browser.url]).toEqual([['//?tabIndex=0', '/a'], '/a']);
  },
);

it('follows the pages also when a window opens while one closes', async () => {
  const browser = new Browser('/');
  const { navigator, settle } = await openApp(browser);
  for (const location of ['/a', '/b?id=1']) navigator.pushLocation(location);
  await settle(['//?tabIndex=0', '/a', '/b?id=1'], '/b?id=1');
  browser.isOpeningWindow = true;
  await navigator.popPagesWithResult();
  // No event reports this move, so `HistoryMirror` has to notice the arrival by the promise of
  // `traverseTo` and read its position from the history's state.
  await vi.waitFor(() => expect(browser.url).toBe('/a'));
  browser.isOpeningWindow = false;

  navigator.pushLocation('/b?id=2');
  await settle(['//?tabIndex=0', '/a', '/b?id=2'], '/b?id=2');
  browser.pressBack();
  await settle(['//?tabIndex=0', '/a'], '/a');
  // One travel for the popped page and one for the person's step back. A third would mean that the
  // app had lost its position and corrected it.
  expect(browser.travels).toBe(2);
});

it('asks before a guarded page closes when two quick steps back arrive as one', async () => {
  const browser = new Browser('/');
  const { navigator, settle } = await openApp(browser);
  navigator.pushLocation('/a');
  await settle(['//?tabIndex=0', '/a'], '/a');
  const onBack = vi.fn();
  navigator.guardBack(navigator.getPages()[1]?.id ?? 0, onBack);
  void navigator.pushLocation('/dialog', 'a question');
  await settle(['//?tabIndex=0', '/a', '/dialog'], '/dialog');
  // Two steps would close the dialog and `/a` together. The dialog closes, while the guard of `/a`
  // is asked once and the page stays.
  browser.go(-2);
  await vi.waitFor(() => expect(onBack).toHaveBeenCalledOnce());
  await settle(['//?tabIndex=0', '/a'], '/a');
});

it('closes only the dialog that a guarded page has opened right after a step back', async () => {
  const browser = new Browser('/');
  const { navigator, settle } = await openApp(browser);
  for (const location of ['/a', '/b?id=1']) navigator.pushLocation(location);
  const stack = ['//?tabIndex=0', '/a', '/b?id=1'];
  await settle(stack, '/b?id=1');
  const onBack = vi.fn();
  navigator.guardBack(navigator.getPages()[2]?.id ?? 0, onBack);
  browser.pressBack();
  await vi.waitFor(() => expect(onBack).toHaveBeenCalledOnce());
  void navigator.pushLocation('/dialog', 'a question');
  // Waits for the stack but not for the address, because the history must still be behind when the
  // next step back comes.
  await vi.waitFor(() => expect(navigator.getPages()).toHaveLength(4));
  // The browser is still an entry too low, but `findAim` counts from the four wanted pages: one
  // step back leaves three. Only the dialog closes, so the guard isn't asked again.
  browser.pressBack();
  await settle(stack, '/b?id=1');
  expect(onBack).toHaveBeenCalledOnce();
});

it('keeps a result for a page that is still loading after a reload', async () => {
  const browser = new Browser('/');
  const first = await openApp(browser);
  first.navigator.pushLocation('/a');
  first.navigator.pushLocation('/b?id=1');
  await first.settle(['//?tabIndex=0', '/a', '/b?id=1'], '/b?id=1');

  const { navigator } = await openApp(browser);
  await navigator.popPagesWithResult('done');
  const take = vi.fn();
  const { id = 0 } = navigator.getPages()[1] ?? {};
  // Subscribes and unsubscribes at once. This mustn't use up the waiting result, which the second
  // subscription is expected to receive exactly once.
  navigator.followLateResults(id, take)();
  navigator.followLateResults(id, take);
  expect(take).toHaveBeenCalledExactlyOnceWith(routes[2], 'done');
});

it('keeps the app open when the person goes back twice from its only page, while that is guarded', async () => {
  const browser = new Browser('/a');
  const { navigator, settle } = await openApp(browser);
  const { id = 0 } = navigator.getPages()[0] ?? {};
  const onBack = vi.fn();
  const release = navigator.guardBack(id, onBack);
  // The guarded page is alone in the stack but stands at index 2, so that two quick steps back
  // still end on an entry of the app. After the release, the app returns to index 0.
  await vi.waitFor(() => expect(browser.index).toBe(2));
  browser.go(-1);
  browser.go(-1);
  await vi.waitFor(() => expect(onBack).toHaveBeenCalled());
  await vi.waitFor(() => expect(browser.index).toBe(2));
  release();
  await vi.waitFor(() => expect(browser.index).toBe(0));
  await settle(['/a'], '/a');
});

it('restores the pages after a reload, without those that need an object', async () => {
  const browser = new Browser('/');
  const first = await openApp(browser);
  first.navigator.pushLocation('/a');
  first.navigator.pushLocation('/dialog', 'sure?');
  first.navigator.pushLocation('/b?id=1');
  first.navigator.pushOverlay('a sheet');
  await first.settle(['//?tabIndex=0', '/a', '/dialog', '/b?id=1', '/b?id=1'], '/b?id=1');

  const second = await openApp(browser);
  await second.settle(['//?tabIndex=0', '/a', '/b?id=1'], '/b?id=1');
  // The first run ended at index 4 with five pages. Three are left after the reload, so the app
  // has to reach index 2 before the step back is made.
  await vi.waitFor(() => expect(browser.index).toBe(2));
  browser.go(-1);
  await second.settle(['//?tabIndex=0', '/a'], '/a');
});

it.each([
  ['/b?id=1', ['/b?id=1'], '/b?id=1'],
  ['/dialog', ['/'], '/'],
])(
  'starts at %s when opened there, with the main page as its way back',
  async (url, pages, shown) => {
    const { navigator, settle } = await openApp(new Browser(url));
    await settle(pages, shown);
    await navigator.popOrGoHome();
    await settle(['/'], '/');
  },
);

it('finds a page at its new location after a reload', async () => {
  const browser = new Browser('/');
  const first = await openApp(browser);
  first.navigator.pushLocation('/a');
  first.navigator.pushLocation('/b?id=1');
  await first.settle(['//?tabIndex=0', '/a', '/b?id=1'], '/b?id=1');
  const opened = first.navigator.getPages()[1];
  first.navigator.changeLocation(opened?.id ?? 0, '/a?order=7');
  await first.settle(['//?tabIndex=0', '/a?order=7', '/b?id=1'], '/b?id=1');
  // The address on top is the same before and after, so `settle` can't tell when the lower entry
  // is rewritten. The app has to go back to index 1, replace that entry and push `/b?id=1` again.
  await vi.waitFor(() => expect(browser.entries[1]?.url).toBe('/a?order=7'));
  expect(first.navigator.getPages()[1]?.id).toBe(opened?.id);

  const second = await openApp(browser);
  await second.settle(['//?tabIndex=0', '/a?order=7', '/b?id=1'], '/b?id=1');
});

it('gives the mounted main page new arguments and no history', async () => {
  const browser = new Browser('/');
  const { navigator, settle } = await openApp(browser);
  const { id } = navigator.getPages()[0] ?? {};
  navigator.pushLocation('/a');
  await navigator.goLocation('//?tabIndex=2');
  await navigator.goLocation('//?tabIndex=1');
  await settle(['//?tabIndex=1'], '/?tabIndex=1');
  // The same `id` shows that the main page was kept and not opened anew; `args` comes from the
  // `tabIndex` of the last location.
  expect(navigator.getPages()[0]).toMatchObject({ id, args: '1' });

  await navigator.goLocation('/a');
  await settle(['//?tabIndex=1', '/a'], '/a');
});

it('also redirects pages that the history restores', async () => {
  const browser = new Browser('/');
  let isOpen = true;
  // Leaves `/unauth` itself alone, since a redirect from there would lead to the same page again.
  const gates = async (path: string) => (isOpen || path === '/unauth' ? undefined : '/unauth');
  const first = await openApp(browser, gates);
  first.navigator.pushLocation('/a');
  await first.settle(['//?tabIndex=0', '/a'], '/a');
  isOpen = false;
  const second = await openApp(browser, gates);
  await second.settle(['/unauth'], '/unauth');
  // Two restored pages have become one, so the app has to go back to the first entry and not just
  // replace the current one.
  expect(browser.index).toBe(0);
});
