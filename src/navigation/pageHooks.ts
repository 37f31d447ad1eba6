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
  /** True if another page covers it. False below a dialog or a sheet. */
  isCovered: boolean;
  /** True if another tab of the same page is selected. */
  isTabHidden?: boolean;
}

export const PageContext = createContext<PageSurroundings | undefined>(undefined);

function usePageContext() {
  const context = useContext(PageContext);
  if (!context) throw new Error('only pages and what stands on them can ask for their route');
  return context;
}

/** Sets the location from which a reload restores the page, for instance when its final id is known. */
export function usePageLocation(location: string): void {
  const { id, state } = usePageContext().page;
  const isKnown = state.location === location;
  useEffect(() => {
    if (!isKnown) navigation.changeLocation(id, location);
  }, [id, location, isKnown]);
}

/** Returns true while the page is on top, its tab is selected, and the app is in the foreground. */
export function usePageVisibility(): boolean {
  const { isTop, isTabHidden } = usePageContext();
  return useForeground() && isTop && !isTabHidden;
}

/** Like `usePageVisibility`, but also true below a dialog or a sheet. */
export function usePageInSight(): boolean {
  const { isCovered, isTabHidden } = usePageContext();
  return useForeground() && !isCovered && !isTabHidden;
}

const minuteMs = 60_000;

/** Returns the current time. Renders again with each minute, and when the user returns to the page. */
export function usePresentTime(): Date {
  const isInSight = usePageInSight();
  const [, setLastTick] = useState(0);
  useEffect(() => {
    if (!isInSight) return;
    const timer = setTimeout(() => setLastTick(Date.now()), minuteMs - (Date.now() % minuteMs));
    return () => clearTimeout(timer);
  });
  return new Date();
}

/** Returns true while another page covers this one. Dialogs, sheets and other tabs don't count. */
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

/** Calls `onReturn` when the user comes back from another page or tab that has covered this one. */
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

/** Calls `onAppear` at first, and when the user comes back from another tab, page or app. */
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

/**
 * Returns the time until the next refresh is allowed, in milliseconds. Ignores the last one if the clock was set back.
 */
export const waitBeforeRefresh = (lastAt: number, now: number, minPauseMs: number): number =>
  now < lastAt ? 0 : Math.max(0, lastAt + minPauseMs - now);

/**
 * Reloads data that other people may change, when the user comes back from another tab, page or app. Throttled: an
 * early refresh waits, but is never skipped. `refresh` should keep the current data until the answer arrives, and show
 * no error. For the user's own changes, use `useRefreshAfterChange`.
 */
export function useRefreshOnReturn(refresh: () => unknown, minPauseMs = 5000): void {
  const isInSight = usePageInSight();
  const wasAway = useRef(false);
  // The page has just started its first load.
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
        // Wait until the page above is closed, or its requests would compete with this one.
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

/** Focuses the only field of a page when the page has stopped moving: the keyboard would disturb the transition. */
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
 * Closes the page with its result, together with a dialog that asks whether to leave it. Never closes another page: if
 * one lies above, waits until that one is closed.
 */
export function useClosePage<Result>(): (result?: Result) => Promise<void> {
  const { id } = usePageContext().page;
  return useCallback((result) => navigation.closePage(id, result), [id]);
}

/** Closes the page like the back button, so its guard may ask first. Returns false if there is a guard. */
export function useLeavePage(): () => boolean {
  const { id } = usePageContext().page;
  return () => navigation.leavePage(id);
}

/**
 * Calls `onBack` instead of closing the page, for every way back: the system's back button, the one on the page, "取消",
 * a tap beside a sheet and a drag down. With `isForSystemBack`, only for the first of them. Ignores further tries until
 * the promise of `onBack` settles.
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
 * Sets the result of the page for every way out. Read when the page closes, since the last change may not be rendered
 * yet.
 */
export function usePageResult(readResult: () => unknown): void {
  const { id } = usePageContext().page;
  useEffect(() => navigation.setStandingResult(id, readResult), [id, readResult]);
}

/** Receives the result of a page of `route` if the app was reloaded meanwhile, so that its promise is lost. */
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
