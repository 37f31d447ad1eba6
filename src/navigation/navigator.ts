import type { ReactNode } from 'react';
import { HistoryMirror, type PageRecord } from './historyMirror';
import { parseLocation } from './location';
import type { NavigationService, OverlayOptions } from './navigationService';
import { MissingExtraError } from './routeArgs';
import {
  type AnyRouteDef,
  type FullScreenRouteDef,
  isTranslucent,
  type PageProps,
  type RouteState,
} from './routeDef';

/** A page of the stack. Immutable: a change replaces it by a page with the same id. */
export interface Page {
  id: number;
  /** Undefined if no route matches the location. */
  route: AnyRouteDef | undefined;
  state: RouteState;
  args: unknown;
  /** Set if the page can't be shown. */
  error?: unknown;
}

export interface NavigationSetup {
  routes: readonly AnyRouteDef[];
  /** Returns another location if the user must go there first, for instance to log in. */
  redirect: (location: string) => Promise<string | undefined>;
  /** The first page if the app is opened at "/". */
  initialLocation: string;
}

type Settle = (result: unknown) => void;

/** Called instead of closing the page. */
interface BackGuard {
  onBack: () => unknown;
  /** If true, only the system's back button calls it, for instance to close a panel that replaces the keyboard. */
  isForSystemBack: boolean;
}

const mainPath = '/';

export class Navigator implements NavigationService {
  private pages: readonly Page[] = [];
  private readonly listeners = new Set<() => void>();
  private readonly results = new Map<number, Settle>();
  /** By the id of the page. Only the last one is called. */
  private readonly backGuards = new Map<number, readonly BackGuard[]>();
  /** Pages whose guard is running. It may have opened a dialog that asks whether to leave. */
  private readonly askingPages = new Set<number>();
  private readonly standingResults = new Map<number, () => unknown>();
  private readonly lateResults = new Map<number, (route: Page['route'], result: unknown) => void>();
  /** The last late result, until the page beneath asks for it. */
  private waitingResult: { pageId: number; route: Page['route']; result: unknown } | undefined;
  /** The results of pages that are finished. They close when no other page lies above them. */
  private readonly finishedPages = new Map<number, unknown>();
  private readonly history = new HistoryMirror((...travel) => this.followPerson(...travel));
  /** True if the browser has animated the last change of the stack. */
  isAnimated = false;
  private routes = new Map<string, AnyRouteDef>();
  private redirect: NavigationSetup['redirect'] = async () => undefined;
  private lastId = 0;

  /** Runs navigations one after the other, so that a later one never overtakes an earlier one. */
  private queue: Promise<unknown>;
  private open: () => void = () => {};

  constructor() {
    this.queue = new Promise<void>((resolve) => {
      this.open = resolve;
    });
  }

  /** Shows the first page. Navigations that were requested earlier follow. */
  async start({ routes, redirect, initialLocation }: NavigationSetup): Promise<void> {
    this.routes = new Map(
      routes.map((route) => [parseLocation(route.prefix + route.name).path, route]),
    );
    this.redirect = redirect;

    const records = this.history.start();
    const address = window.location.pathname + window.location.search;
    const location = address === mainPath ? initialLocation : address;
    const restored = this.rebuildPages(records ?? [{ id: 1, location }]);
    const pages = restored.length > 0 ? restored : [this.createPage(mainPath)];
    // Check all pages: the redirect also stores where the user wants to continue, which may be a page beneath the top
    // one.
    let elsewhere: string | undefined;
    for (const { state } of pages) elsewhere = await this.findRedirect(state.location);
    this.show(elsewhere ? [this.createPage(elsewhere)] : pages);
    this.open();
  }

  pushLocation<Result>(location: string, extra?: unknown): Promise<Result | undefined> {
    return this.openPage(location, extra, (page) => [...this.pages, page]);
  }

  replaceLocation<Result>(location: string, extra?: unknown): Promise<Result | undefined> {
    return this.openPage(location, extra, (page) => [...this.pages.slice(0, -1), page]);
  }

  pushOverlay<Result>(content: ReactNode, options?: OverlayOptions): Promise<Result | undefined> {
    return new Promise((resolve) => {
      this.enqueue(() => {
        const beneath = this.pages.at(-1)?.state;
        const state = {
          location: beneath?.location ?? mainPath,
          query: new URLSearchParams(),
          extra: content,
        };
        this.lastId += 1;
        const page = {
          id: this.lastId,
          route: { ...overlayRoute, ...options },
          state,
          args: content,
        };
        this.results.set(page.id, resolve as Settle);
        this.show([...this.pages, page]);
      });
    });
  }

  goLocation(location: string): Promise<void> {
    return this.enqueue(async () => {
      const page = await this.createPageBehindGates(location);
      const main = this.pages.find(isMainPage);
      if (main && isMainPage(page)) this.show([{ ...page, id: main.id }]);
      else if (main && page.route?.prefix === '/') this.show([main, page]);
      else this.show([page]);
    });
  }

  popPagesWithResult(result?: unknown, count = 1): Promise<boolean> {
    return this.enqueue(() => {
      const kept = Math.max(1, this.pages.length - count);
      const isComplete = this.pages.length - kept === count;
      this.show(this.pages.slice(0, kept), result);
      return isComplete;
    });
  }

  popAllAndGo(location: string): Promise<void> {
    return this.enqueue(async () => {
      this.show([await this.createPageBehindGates(location)]);
    });
  }

  async popOrGoHome(result?: unknown): Promise<void> {
    if (!(await this.popPagesWithResult(result))) await this.popAllAndGo(mainPath);
  }

  /** Closes the top page like the back button. If the page has a guard, calls the guard instead and returns false. */
  leavePage(pageId: number): boolean {
    const guard = this.findGuard(pageId, ({ isForSystemBack }) => !isForSystemBack);
    if (!guard) void this.closeTopPage(pageId);
    else if (this.pages.at(-1)?.id === pageId) void this.runGuard(pageId, guard);
    return !guard;
  }

  /**
   * Closes a finished page without asking, together with a dialog that asks whether to leave it. If another page lies
   * above, waits until that one is closed.
   */
  async closePage(pageId: number, result?: unknown): Promise<void> {
    const isOpen = this.pages.some(({ id }) => id === pageId);
    if (isOpen && !this.finishedPages.has(pageId)) this.finishedPages.set(pageId, result);
    await this.closeTopPage(pageId);
  }

  /** Changes only the location. A reload then restores the page from the new one. */
  changeLocation(pageId: number, location: string): void {
    void this.enqueue(() => {
      const { query } = parseLocation(location);
      const change = (page: Page) =>
        page.id === pageId ? { ...page, state: { ...page.state, location, query } } : page;
      this.show(this.pages.map(change));
    });
  }

  /** Calls `onBack` instead of closing the page, for every way back. Returns a function that removes the guard. */
  guardBack(pageId: number, onBack: () => unknown, { isForSystemBack = false } = {}): () => void {
    const guard = { onBack, isForSystemBack };
    const setGuards = (guards: readonly BackGuard[]) => {
      if (guards.length > 0) this.backGuards.set(pageId, guards);
      else this.backGuards.delete(pageId);
      this.history.follow(this.listRecords());
    };
    setGuards([...this.listGuards(pageId), guard]);
    return () => {
      setGuards(this.listGuards(pageId).filter((other) => other !== guard));
      // The input was saved meanwhile, so close a dialog that still asks whether to leave.
      void this.enqueue(() => {
        const isOver = !this.backGuards.has(pageId) && this.isBeneathQuestion(pageId);
        if (isOver) this.show(this.pages.slice(0, -1));
      });
    };
  }

  /** Sets the result for a page that closes without one, for instance by the system's back button. */
  setStandingResult(pageId: number, readResult: () => unknown): void {
    this.standingResults.set(pageId, readResult);
  }

  /**
   * After a reload, no promise waits for the result of a page. The page beneath gets it here, also if it is still
   * loading when the result arrives.
   */
  followLateResults(
    pageId: number,
    take: (route: Page['route'], result: unknown) => void,
  ): () => void {
    this.lateResults.set(pageId, take);
    const { waitingResult: waiting } = this;
    if (waiting?.pageId === pageId) {
      this.waitingResult = undefined;
      take(waiting.route, waiting.result);
    }
    return () => {
      if (this.lateResults.get(pageId) === take) this.lateResults.delete(pageId);
    };
  }

  readonly getPages = (): readonly Page[] => this.pages;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Does nothing if the page is closed already: a second tap must not close another page. */
  private async closeTopPage(pageId: number): Promise<void> {
    const isAlone = await this.enqueue(() => {
      const hasQuestion = this.finishedPages.has(pageId) && this.isBeneathQuestion(pageId);
      if (!hasQuestion && this.pages.at(-1)?.id !== pageId) return false;
      const kept = this.pages.slice(0, hasQuestion ? -2 : -1);
      if (kept.length > 0) this.show(kept);
      return kept.length === 0;
    });
    if (isAlone) await this.popAllAndGo(mainPath);
  }

  /** Returns true if the top page is the dialog that the page's guard has opened. */
  private isBeneathQuestion(pageId: number): boolean {
    const [asked, question] = this.pages.slice(-2);
    return asked?.id === pageId && isTranslucent(question?.route) && this.askingPages.has(pageId);
  }

  /** Does nothing while the guard is running: a second tap may come before its dialog is shown. */
  private async runGuard(pageId: number, { onBack }: BackGuard): Promise<void> {
    if (this.askingPages.has(pageId)) return;
    this.askingPages.add(pageId);
    try {
      await onBack();
    } finally {
      this.askingPages.delete(pageId);
    }
  }

  private listGuards(pageId: number): readonly BackGuard[] {
    return this.backGuards.get(pageId) ?? [];
  }

  private findGuard(
    pageId: number,
    matches: (guard: BackGuard) => boolean = () => true,
  ): BackGuard | undefined {
    return this.listGuards(pageId).findLast(matches);
  }

  private enqueue<T>(change: () => T | Promise<T>): Promise<T> {
    const done = this.queue.then(change);
    this.queue = done.catch(() => {});
    return done;
  }

  private openPage<Result>(
    location: string,
    extra: unknown,
    place: (page: Page) => readonly Page[],
  ): Promise<Result | undefined> {
    return new Promise((resolve, reject) => {
      this.enqueue(async () => {
        const page = await this.createPageBehindGates(location, extra);
        this.results.set(page.id, resolve as Settle);
        this.show(place(page));
      }).catch(reject);
    });
  }

  /** Shows these pages and settles the promises of all closed ones. */
  private show(pages: readonly Page[], result?: unknown, isAnimated = false): void {
    const before = this.pages;
    this.isAnimated = isAnimated;
    this.pages = pages;
    this.history.follow(this.listRecords());
    for (const listener of this.listeners) listener();

    const kept = new Set(pages.map(({ id }) => id));
    for (const { id, route } of before) {
      if (kept.has(id)) continue;
      const answer = result ?? this.finishedPages.get(id) ?? this.standingResults.get(id)?.();
      const settle = this.results.get(id);
      if (settle) settle(answer);
      else if (answer !== undefined) this.answerLate(pages.at(-1)?.id ?? 0, route, answer);
      this.results.delete(id);
      this.standingResults.delete(id);
      this.finishedPages.delete(id);
    }

    const { id: topId = 0 } = pages.at(-1) ?? {};
    if (this.finishedPages.has(topId)) void this.closeTopPage(topId);
  }

  private answerLate(pageId: number, route: Page['route'], result: unknown): void {
    const take = this.lateResults.get(pageId);
    if (take) take(route, result);
    else this.waitingResult = { pageId, route, result };
  }

  /**
   * Repeats a guarded page until the history has three entries: going back then stays in the app, also if the user goes
   * back twice at once.
   */
  private listRecords(): PageRecord[] {
    const records = this.pages.map(toRecord);
    const top = records.at(-1);
    if (!top || !this.backGuards.has(top.id)) return records;
    const spare = { ...top, isOverlay: true };
    return [...records, spare, spare].slice(0, Math.max(records.length, 3));
  }

  /** Follows the browser's back and forward buttons. Forward restores pages from their locations where possible. */
  private followPerson(records: PageRecord[], isAnimated: boolean): void {
    this.enqueue(async () => {
      const steps = records.length - this.listRecords().length;
      if (steps < 0) {
        // Two quick steps may arrive as one. They close a dialog, but not the guarded page beneath.
        const lowest = Math.min(records.length, this.pages.length - 1);
        const stays = ({ id }: Page, index: number) => index >= lowest && this.backGuards.has(id);
        const guardedAt = this.pages.findLastIndex(stays);
        const { id = 0 } = this.pages[guardedAt] ?? {};
        const guard = this.findGuard(id);
        const kept = guard ? guardedAt + 1 : records.length;
        this.show(this.pages.slice(0, kept), undefined, isAnimated);
        if (guard) void this.runGuard(id, guard);
      } else if (steps > 0 && this.pages.every(({ id }, index) => records[index]?.id === id)) {
        const location = records.at(-1)?.location ?? mainPath;
        const isOpen = (await this.findRedirect(location)) === undefined;
        const reopened = isOpen ? this.rebuildPages(records.slice(this.pages.length)) : [];
        this.show([...this.pages, ...reopened], undefined, isAnimated);
        return;
      }
      this.history.follow(this.listRecords());
    });
  }

  /** Skips dialogs and pages that need an object from their opener: it is lost in a reload. */
  private rebuildPages(records: readonly PageRecord[]): Page[] {
    const pages: Page[] = [];
    for (const { id, location, isOverlay } of records) {
      if (isOverlay) continue;
      const page = this.createPage(location, undefined, id);
      if (!(page.error instanceof MissingExtraError)) pages.push(page);
    }
    return pages;
  }

  private async createPageBehindGates(location: string, extra?: unknown): Promise<Page> {
    const elsewhere = await this.findRedirect(location);
    return elsewhere ? this.createPage(elsewhere) : this.createPage(location, extra);
  }

  private findRedirect(location: string): Promise<string | undefined> {
    return this.redirect(parseLocation(location).address);
  }

  private createPage(location: string, extra?: unknown, id = this.lastId + 1): Page {
    this.lastId = Math.max(this.lastId, id);
    const { path, query } = parseLocation(location);
    const state: RouteState = { location, query, extra };
    const route = this.routes.get(path);
    try {
      return { id, route, state, args: route?.readArgs?.(state) };
    } catch (error) {
      return { id, route, state, args: undefined, error };
    }
  }
}

const overlayRoute: FullScreenRouteDef<ReactNode> = {
  prefix: '',
  name: '',
  translucent: true,
  page: async () => ({ default: ({ args }: PageProps<ReactNode>) => args }),
};

function isMainPage(page: Page): boolean {
  return parseLocation(page.state.location).path === mainPath && !isOverlay(page);
}

function isOverlay({ route }: Page): boolean {
  return route?.page === overlayRoute.page;
}

function toRecord(page: Page): PageRecord {
  const { id, state } = page;
  return isOverlay(page)
    ? { id, location: state.location, isOverlay: true }
    : { id, location: state.location };
}

export const navigation = new Navigator();
