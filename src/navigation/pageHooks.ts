import {
  createContext,
  type RefObject,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { navigation, type Page } from './navigator';
import { waitForRest } from './rest';

interface PageSurroundings {
  page: Page;
  isTop: boolean;
  /** Another page hides it; dialogs and sheets don't. */
  isCovered: boolean;
  /** Another tab of the same page hides it. */
  isTabHidden?: boolean;
}

export const PageContext = createContext<PageSurroundings | undefined>(undefined);

function usePageContext() {
  const context = useContext(PageContext);
  if (!context) throw new Error('only pages and what stands on them can ask for their route');
  return context;
}

/** Where the calling page is found again after a reload, once it knows better than who opened it. */
export function usePageLocation(location: string): void {
  const { id, state } = usePageContext().page;
  const isKnown = state.location === location;
  useEffect(() => {
    if (!isKnown) navigation.changeLocation(id, location);
  }, [id, location, isKnown]);
}

/**
 * Whether the person has the calling page before them: uncovered, with its tab chosen, and with the app in
 * the foreground.
 */
export function usePageVisibility(): boolean {
  const { isTop, isTabHidden } = usePageContext();
  return useForeground() && isTop && !isTabHidden;
}

/** As `usePageVisibility`, but true also beneath a dialog or a sheet. */
export function usePageInSight(): boolean {
  const { isCovered, isTabHidden } = usePageContext();
  return useForeground() && !isCovered && !isTabHidden;
}

/** The present time, read anew whenever the person is back: for what depends on it, but doesn't tick. */
export function usePresentTime(): Date {
  usePageInSight();
  return new Date();
}

/** True while another page hides the calling one; dialogs, sheets and other tabs don't. */
export function usePageCovered(): boolean {
  return usePageContext().isCovered;
}

function useForeground(): boolean {
  return useSyncExternalStore(
    (listener) => {
      document.addEventListener('visibilitychange', listener);
      return () => document.removeEventListener('visibilitychange', listener);
    },
    () => document.visibilityState === 'visible',
  );
}

/** Runs `onReturn` when the person comes back from a page or a tab that has hidden the calling one. */
export function usePageReturn(onReturn: () => void): void {
  const { isCovered, isTabHidden } = usePageContext();
  const isHidden = isCovered || isTabHidden === true;
  const wasHidden = useRef(false);
  const latest = useRef(onReturn);
  useEffect(() => {
    latest.current = onReturn;
  });
  useEffect(() => {
    if (wasHidden.current && !isHidden) latest.current();
    wasHidden.current = isHidden;
  }, [isHidden]);
}

/** Runs at first, and whenever the person is back from another tab, another page or another app. */
export function useEveryAppearance(onAppear: () => unknown): void {
  const isInSight = usePageInSight();
  const latest = useRef(onAppear);
  useEffect(() => {
    latest.current = onAppear;
  });
  useEffect(() => {
    if (isInSight) latest.current();
  }, [isInSight]);
}

/** How long the next refresh has to wait after the last one. A clock that was set back holds nothing up. */
export const waitBeforeRefresh = (lastAt: number, now: number, minPauseMs: number): number =>
  now < lastAt ? 0 : Math.max(0, lastAt + minPauseMs - now);

/**
 * For what others change: runs whenever the person is back from another tab, another page or another app,
 * but at most every 5 seconds, or as rarely as a refresh that costs more is told to. One that comes too early
 * waits, so that nothing is missed. `refresh` keeps what is shown until it knows better, and says nothing of a
 * failure. What the person has changed themselves doesn't wait: that is for `useRefreshAfterChange`.
 */
export function useRefreshOnReturn(refresh: () => unknown, minPauseMs = 5000): void {
  const isInSight = usePageInSight();
  const wasAway = useRef(false);
  // The page itself has just begun to load.
  const [last] = useState(() => ({ at: Date.now() }));
  const latest = useRef(refresh);
  useEffect(() => {
    latest.current = refresh;
  });
  useEffect(() => {
    if (!isInSight) wasAway.current = true;
    if (!isInSight || !wasAway.current) return;
    let isHere = true;
    const timer = setTimeout(
      async () => {
        // The page above is on its way out, and what it shows would be asked for as well.
        await waitForRest();
        if (!isHere) return;
        last.at = Date.now();
        latest.current();
      },
      waitBeforeRefresh(last.at, Date.now(), minPauseMs),
    );
    return () => {
      isHere = false;
      clearTimeout(timer);
    };
  }, [isInSight, last, minPauseMs]);
}

/**
 * Puts the person into the one field of the page, once the page has come to rest: the keyboard
 * would disturb it on its way.
 */
export function useFocusAtRest(field: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    let isMounted = true;
    waitForRest().then(() => {
      if (isMounted) field.current?.focus({ preventScroll: true });
    });
    return () => {
      isMounted = false;
    };
  }, [field]);
}

/**
 * Closes the calling page with its result, and never another one but the question whether to leave it. While
 * another page lies above it, it closes as soon as that one is gone.
 */
export function useClosePage<Result>(): (result?: Result) => Promise<void> {
  const { id } = usePageContext().page;
  return useCallback((result) => navigation.closePage(id, result), [id]);
}

/**
 * Closes the calling page as the person does, so that its guard may ask first. Returns false when a guard
 * keeps the page open for now.
 */
export function useLeavePage(): () => boolean {
  const { id } = usePageContext().page;
  return () => navigation.leavePage(id);
}

/**
 * While active, and as soon as that is drawn, `onBack` runs instead of closing the page: for the system's
 * back, the back button, "取消", a tap beside a sheet and a drag down. A panel in the keyboard's place hears
 * only the system's back, as the keyboard does. What `onBack` returns is awaited before it runs again.
 */
export function useBackGuard(
  onBack: () => unknown,
  isActive = true,
  { isForSystemBack = false } = {},
): void {
  const { id } = usePageContext().page;
  const latest = useRef(onBack);
  useLayoutEffect(() => {
    latest.current = onBack;
  });
  useLayoutEffect(() => {
    if (isActive) return navigation.guardBack(id, () => latest.current(), { isForSystemBack });
  }, [id, isActive, isForSystemBack]);
}

/**
 * What the calling page answers to whoever opened it, however the person leaves it. It is read at that
 * moment: the last tap may not have been drawn yet.
 */
export function usePageResult(readResult: () => unknown): void {
  const { id } = usePageContext().page;
  useEffect(() => navigation.setStandingResult(id, readResult), [id, readResult]);
}

/** Takes what a page of `route` answers when a reload has come between: its opener waits no longer. */
export function useLateResult<Result>(route: Page['route'], take: (result: Result) => void): void {
  const { id } = usePageContext().page;
  const latest = useRef(take);
  useEffect(() => {
    latest.current = take;
  });
  useEffect(
    () =>
      navigation.followLateResults(id, (closed, result) => {
        if (closed === route) latest.current(result as Result);
      }),
    [id, route],
  );
}
