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

/** A page of the stack. It is never changed, only replaced by one with the same id. */
export interface Page {
  id: number;
  /** Absent when no route has the location. */
  route: AnyRouteDef | undefined;
  state: RouteState;
  args: unknown;
  /** Why the page can't be shown. */
  error?: unknown;
}

export interface NavigationSetup {
  routes: readonly AnyRouteDef[];
  /** Answers the location to go to instead, or nothing to stay. */
  redirect: (location: string) => Promise<string | undefined>;
  /** Where an app opened at "/" begins. */
  initialLocation: string;
}

type Settle = (result: unknown) => void;

/** Runs in place of closing the page. */
interface BackGuard {
  onBack: () => unknown;
  /** Only the system's back runs it, as for a panel in the keyboard's place. */
  isForSystemBack: boolean;
}

const mainPath = '/';

export class Navigator implements NavigationService {
  private pages: readonly Page[] = [];
  private readonly listeners = new Set<() => void>();
  private readonly results = new Map<number, Settle>();
  /** By page. The newest one runs. */
  private readonly backGuards = new Map<number, readonly BackGuard[]>();
  /** Pages whose guard runs at the moment: it may be asking the person whether to leave. */
  private readonly askingPages = new Set<number>();
  private readonly standingResults = new Map<number, () => unknown>();
  private readonly lateResults = new Map<number, (route: Page['route'], result: unknown) => void>();
  /** The last late result, while the page beneath isn't ready for it. */
  private waitingResult: { pageId: number; route: Page['route']; result: unknown } | undefined;
  /** Results of pages that have done their work, and close as soon as nothing lies above them. */
  private readonly finishedPages = new Map<number, unknown>();
  private readonly history = new HistoryMirror((records) => this.followPerson(records));
  private routes = new Map<string, AnyRouteDef>();
  private redirect: NavigationSetup['redirect'] = async () => undefined;
  private lastId = 0;

  /** Navigations run one after the other, so that a later one is never overtaken. */
  private queue: Promise<unknown>;
  private open: () => void = () => {};

  constructor() {
    this.queue = new Promise<void>((resolve) => {
      this.open = resolve;
    });
  }

  /** Shows the first page; navigations asked for earlier follow it. */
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
    // The gates remember where the person goes on later, which may be a page beneath the top one.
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

  /**
   * Closes the top page as the person does: by its back button, "取消", a tap beside it or a drag down.
   * A guarded page runs its guard instead, and the answer is false.
   */
  leavePage(pageId: number): boolean {
    const guard = this.findGuard(pageId, ({ isForSystemBack }) => !isForSystemBack);
    if (!guard) void this.closeTopPage(pageId);
    else if (this.pages.at(-1)?.id === pageId) void this.runGuard(pageId, guard);
    return !guard;
  }

  /**
   * Closes a page that has done its work, without asking. The question whether to leave it goes with it; while
   * another page lies above, it closes as soon as that one is gone.
   */
  async closePage(pageId: number, result?: unknown): Promise<void> {
    const isOpen = this.pages.some(({ id }) => id === pageId);
    if (isOpen && !this.finishedPages.has(pageId)) this.finishedPages.set(pageId, result);
    await this.closeTopPage(pageId);
  }

  /** The page stays as it is; a reload rebuilds it from its new location. */
  changeLocation(pageId: number, location: string): void {
    void this.enqueue(() => {
      const { query } = parseLocation(location);
      const change = (page: Page) =>
        page.id === pageId ? { ...page, state: { ...page.state, location, query } } : page;
      this.show(this.pages.map(change));
    });
  }

  /** While a page is guarded, each way back runs the newest guard instead of closing the page. */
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
      // What it may still ask has been saved meanwhile.
      void this.enqueue(() => {
        const isOver = !this.backGuards.has(pageId) && this.isBeneathQuestion(pageId);
        if (isOver) this.show(this.pages.slice(0, -1));
      });
    };
  }

  /** What the page answers when it is closed without a result, as by the system's back. */
  setStandingResult(pageId: number, readResult: () => unknown): void {
    this.standingResults.set(pageId, readResult);
  }

  /**
   * Pages that a reload has rebuilt have no opener that waits: their results go to the page beneath, which
   * may still be loading then.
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

  /** A second tap may come before the first one has closed the page: it must not close another page. */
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

  /** Whether the top page is what the page's guard asks. */
  private isBeneathQuestion(pageId: number): boolean {
    const [asked, question] = this.pages.slice(-2);
    return asked?.id === pageId && isTranslucent(question?.route) && this.askingPages.has(pageId);
  }

  /** A second tap may come before the question that the first one has asked. */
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

  /** Pages that are gone settle their promise; only popped ones have a result to give. */
  private show(pages: readonly Page[], result?: unknown): void {
    const before = this.pages;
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
   * A guarded page with nothing beneath gets two more entries: back leaves those, and not the app, also when the
   * person goes back twice at once.
   */
  private listRecords(): PageRecord[] {
    const records = this.pages.map(toRecord);
    const [lowest, above] = records;
    if (!lowest || above || !this.backGuards.has(lowest.id)) return records;
    const spare = { ...lowest, isOverlay: true };
    return [lowest, spare, spare];
  }

  /** Back closes pages, forward opens them again as far as their location can rebuild them. */
  private followPerson(records: PageRecord[]): void {
    this.enqueue(async () => {
      const steps = records.length - this.listRecords().length;
      if (steps < 0) {
        const topId = this.pages.at(-1)?.id ?? 0;
        const guard = this.findGuard(topId);
        if (guard) void this.runGuard(topId, guard);
        else this.show(this.pages.slice(0, records.length));
      } else if (steps > 0 && this.pages.every(({ id }, index) => records[index]?.id === id)) {
        const location = records.at(-1)?.location ?? mainPath;
        const isOpen = (await this.findRedirect(location)) === undefined;
        const reopened = isOpen ? this.rebuildPages(records.slice(this.pages.length)) : [];
        this.show([...this.pages, ...reopened]);
        return;
      }
      this.history.follow(this.listRecords());
    });
  }

  /** What only another page could hand over is lost: such pages and dialogs leave quietly. */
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

/** The app's one navigator. */
export const navigation = new Navigator();
