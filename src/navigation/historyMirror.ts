import { parseLocation } from './location';

/** The browser's history stores this for each page, to rebuild the stack after a reload. */
export interface PageRecord {
  id: number;
  location: string;
  /** True for a dialog without its own location. It has the address of the page beneath, and a reload closes it. */
  isOverlay?: boolean;
}

type HistoryStep = { go: number } | { write: 'replace' | 'push'; index: number };

const travelTimeoutMs = 500;
const maxLostTravels = 5;
/** Longer than between two quick taps on the system's back button. */
const pauseAfterPersonMs = 300;

/**
 * Keeps the browser's history in sync with the page stack: one entry for each page. The stack changes at once. The
 * history follows step by step, since `history.go` takes time.
 */
export class HistoryMirror {
  /** The pages that have an entry in the history, including those after the current one. */
  private written: PageRecord[] = [];
  private position = 0;
  private wanted: PageRecord[] = [];
  private isCatchingUp = false;
  private arrive: (() => void) | undefined;
  /** When the user last went back or forward in the browser. */
  private personTravelledAt = Number.NEGATIVE_INFINITY;

  /**
   * `onTravel` is called when the user goes back or forward in the browser. `isAnimated` is true if the browser has shown
   * the motion itself, as Safari does for a swipe.
   */
  constructor(private readonly onTravel: (pages: PageRecord[], isAnimated: boolean) => void) {}

  /** Returns the pages from before a reload, if there are any. */
  start(): PageRecord[] | undefined {
    history.scrollRestoration = 'manual';
    window.addEventListener('popstate', this.handlePopState);
    const pages = readPages(history.state);
    if (pages) {
      this.written = pages;
      this.position = pages.length - 1;
      this.wanted = pages;
    }
    return pages;
  }

  follow(pages: PageRecord[]): void {
    this.wanted = pages;
    if (!this.isCatchingUp) this.catchUp();
  }

  private async catchUp(): Promise<void> {
    this.isCatchingUp = true;
    let lostTravels = 0;
    for (;;) {
      const step = planHistoryStep(this.written, this.position, this.wanted);
      if (!step) break;
      const pauseMs = this.personTravelledAt + pauseAfterPersonMs - performance.now();
      if ('write' in step) {
        this.write(step.write, step.index);
      } else if (step.go === 1 && pauseMs > 0) {
        // If the user goes back while the app goes forward by one entry, Chromium stops all requests of the page.
        setTimeout(() => this.follow(this.wanted), pauseMs);
        break;
      } else if (lostTravels < maxLostTravels) {
        const from = this.position;
        await this.travel(step.go);
        if (this.position === from) lostTravels += 1;
      } else {
        // The browser has dropped the entries in between, so this entry stores the whole stack.
        this.write('replace', this.wanted.length - 1);
      }
    }
    this.isCatchingUp = false;
  }

  private write(kind: 'replace' | 'push', index: number): void {
    const pages = this.wanted.slice(0, index + 1);
    const address = parseLocation(pages[index]?.location ?? '/').address;
    if (kind === 'push') history.pushState({ pages }, '', address);
    else history.replaceState({ pages }, '', address);
    this.written = pages;
    this.position = index;
  }

  /**
   * Goes to the entry itself, however long the browser takes. Safari before 26.2 and Firefox before 147 can only count
   * steps, and need a timeout: a step within a frame fires no event here.
   */
  private async travel(steps: number): Promise<void> {
    const { navigation } = window as { navigation?: Navigation };
    await new Promise<void>((resolve) => {
      this.arrive = resolve;
      if (navigation) {
        const index = (navigation.currentEntry?.index ?? 0) + steps;
        const { committed, finished } = navigation.traverseTo(
          navigation.entries()[index]?.key ?? '',
        );
        // They reject if the user goes elsewhere meanwhile. The event comes before the timer. Chromium fires none if the
        // app opens a window at the same moment, as for a payment.
        Promise.all([committed, finished]).then(
          () => setTimeout(resolve),
          () => resolve(),
        );
      } else {
        history.go(steps);
        setTimeout(resolve, travelTimeoutMs);
      }
    });
    this.arrive = undefined;
    const pages = readPages(history.state);
    if (pages) this.position = pages.length - 1;
  }

  private readonly handlePopState = (event: PopStateEvent): void => {
    const pages = readPages(event.state);
    if (!pages) {
      // The user has added a "#..." to the address, which made a new entry: leave it.
      history.back();
      return;
    }
    const steps = pages.length - 1 - this.position;
    this.position += steps;
    if (this.arrive) {
      this.arrive();
      return;
    }
    this.personTravelledAt = performance.now();
    const isKnown = pages.every(({ id }, index) => this.written[index]?.id === id);
    if (!isKnown) this.written = pages;
    this.wanted = isKnown ? this.findAim(pages, steps) : pages;
    this.onTravel(this.wanted, event.hasUAVisualTransition);
  };

  /** The user counts from the page that they see. After a pause, the history is still some entries behind it. */
  private findAim(pages: PageRecord[], steps: number): PageRecord[] {
    if (steps < 0) return this.wanted.slice(0, Math.max(1, this.wanted.length + steps));
    return pages.length > this.wanted.length ? pages : this.wanted;
  }
}

/** The next step to make the history match the wanted pages; undefined when it does. */
function planHistoryStep(
  written: readonly PageRecord[],
  position: number,
  wanted: readonly PageRecord[],
): HistoryStep | undefined {
  let same = 0;
  while (same < wanted.length && isSameRecord(written[same], wanted[same])) same += 1;

  const last = wanted.length - 1;
  if (same > last) return position === last ? undefined : { go: last - position };
  if (position > same) return { go: same - position };
  if (position === same) return { write: 'replace', index: same };
  if (position === same - 1) return { write: 'push', index: same };
  return { go: same - 1 - position };
}

function isSameRecord(a: PageRecord | undefined, b: PageRecord | undefined): boolean {
  return a?.id === b?.id && a?.location === b?.location;
}

function readPages(state: unknown): PageRecord[] | undefined {
  const pages = (state as { pages?: PageRecord[] } | null)?.pages;
  return Array.isArray(pages) && pages.length > 0 ? pages : undefined;
}
