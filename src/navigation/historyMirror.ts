import { parseLocation } from './location';

/** What the browser's history keeps of a page, so that a reload can rebuild it. */
export interface PageRecord {
  id: number;
  location: string;
  /** A dialog without a location of its own: it shows the address of the page beneath and is lost by a reload. */
  isOverlay?: boolean;
}

type HistoryStep = { go: number } | { write: 'replace' | 'push'; index: number };

const longestTravelMs = 500;
const mostLostTravels = 5;

/**
 * Keeps the browser's history in step with the page stack: one entry for each page. The stack is
 * the truth and changes at once; the history follows, one step after the other, because travelling
 * in it takes time.
 */
export class HistoryMirror {
  /** The pages whose entries are known, those ahead of the current one included. */
  private written: PageRecord[] = [];
  private position = 0;
  private wanted: PageRecord[] = [];
  private isCatchingUp = false;
  private arrive: (() => void) | undefined;

  /** `onTravel` hears where the person went with the browser's back and forward. */
  constructor(private readonly onTravel: (pages: PageRecord[]) => void) {}

  /** The pages that a reload has interrupted, if any. */
  start(): PageRecord[] | undefined {
    history.scrollRestoration = 'manual';
    window.addEventListener('popstate', this.handlePopState);
    const pages = readPages(history.state);
    if (pages) {
      this.written = pages;
      this.position = pages.length - 1;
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
      if ('write' in step) {
        this.write(step.write, step.index);
      } else if (lostTravels < mostLostTravels) {
        const from = this.position;
        await this.travel(step.go);
        if (this.position === from) lostTravels += 1;
      } else {
        // The browser has dropped the entries in between: this one stands for the whole stack now.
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

  /** Frames inside a page have entries of their own; a step onto one of those tells nobody. */
  private async travel(steps: number): Promise<void> {
    await new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, longestTravelMs);
      this.arrive = () => {
        clearTimeout(timer);
        resolve();
      };
      history.go(steps);
    });
    this.arrive = undefined;
  }

  private readonly handlePopState = (event: PopStateEvent): void => {
    const pages = readPages(event.state);
    if (!pages) {
      // The person has typed a "#..." behind the address: the page stays the same.
      history.back();
      return;
    }
    this.position = pages.length - 1;
    if (this.arrive) {
      this.arrive();
      return;
    }
    const isKnown = pages.every(({ id }, index) => this.written[index]?.id === id);
    if (!isKnown) this.written = pages;
    this.onTravel(pages);
  };
}

/** The next step from the entries written so far to one entry for each wanted page. */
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
