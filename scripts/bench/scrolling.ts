import type { Browser, Page } from '@playwright/test';
import { logIn, organiser } from '../../journeys/steps.ts';
import { type Figure, phone, slowdown } from './figures.ts';
import { recordTrace, type TraceEvent } from './trace.ts';

const runs = 5;
const frames = 180;
/** Pixels in a frame: as fast as somebody can still tell one row from the next. */
const speed = 25;
/** What a list draws and fetches ahead is there before somebody scrolls. */
const settlingMs = 2500;
const aim = 12;

/** Has more than a screen of pets. */
const collector = '13800000005';

interface List {
  name: string;
  path: string;
  /** Stands in the gallery without anybody logged in. */
  cellphone?: string;
  row: string;
  direction: 1 | -1;
}

const lists: List[] = [
  { name: 'home list', path: '/', cellphone: organiser, row: 'article', direction: 1 },
  {
    name: 'list of pets',
    path: '/my_pet_home_page',
    cellphone: collector,
    row: '[role="tabpanel"] li',
    direction: 1,
  },
  { name: 'long chat', path: '/gallery?group=chatRoom', row: 'main li', direction: -1 },
];

/**
 * What new rows cost the page's own thread while somebody scrolls. Counted are script, style and layout from one
 * frame to the next: painting is done elsewhere on a phone. The browser isn't slowed: the thread's time is
 * counted as if it were, without all waiting for others.
 */
export async function measureScrolling(
  browser: Browser,
  baseURL: string,
  galleryURL: string,
): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const list of lists) {
    const values: number[] = [];
    const context = await browser.newContext({
      ...phone,
      baseURL: list.cellphone ? baseURL : galleryURL,
      serviceWorkers: 'block',
    });
    if (list.cellphone) {
      const first = await context.newPage();
      await logIn(first, list.cellphone);
      await first.close();
    }
    for (let run = 0; run < runs; run += 1) {
      // The mouse that has logged in would go on pointing at whatever moves below it.
      const page = await context.newPage();
      await page.goto(list.path);
      await page.locator(list.row).first().waitFor();
      await page.waitForTimeout(settlingMs);
      const trace = await recordTrace(browser, () => scroll(page, list));
      values.push(averageBusyHalf(countFrames(trace)));
      await page.close();
    }
    await context.close();
    figures.push({ name: `${list.name}: page thread in a busy frame`, unit: 'ms', values, aim });
  }
  return figures;
}

const scroll = (page: Page, { row, direction }: List): Promise<void> =>
  page
    .locator(row)
    .first()
    .evaluate(
      async (element, { frames, step }) => {
        let scroller = element.parentElement as HTMLElement;
        while (!/auto|scroll/.test(getComputedStyle(scroller).overflowY)) {
          scroller = scroller.parentElement as HTMLElement;
        }
        for (let frame = 1; frame <= frames; frame += 1) {
          scroller.scrollTop = frame * step;
          await new Promise(requestAnimationFrame);
        }
      },
      { frames, step: speed * direction },
    );

/** In most frames the list only moves, which costs next to nothing: the others are those that come too late. */
function averageBusyHalf(times: readonly number[]): number {
  const busy = times.toSorted((a, b) => b - a).slice(0, Math.ceil(times.length / 2));
  return busy.reduce((sum, time) => sum + time, 0) / busy.length;
}

/** Animation frames aren't among them: here only the scrolling itself asks for some. */
const work = new Set([
  'EventDispatch',
  'FireIdleCallback',
  'FunctionCall',
  'Layout',
  'MajorGC',
  'MinorGC',
  'RunMicrotasks',
  'TimerFire',
  'UpdateLayoutTree',
]);

/** The milliseconds of work in each frame. */
function countFrames(trace: readonly TraceEvent[]): number[] {
  const isFrame = ({ name, ph }: TraceEvent) => name === 'AnimationFrame::Render' && ph === 'b';
  const page = trace.find(isFrame);
  const ownEvents = trace
    .filter(({ pid, tid }) => pid === page?.pid && tid === page.tid)
    .sort((a, b) => a.ts - b.ts || (b.dur ?? 0) - (a.dur ?? 0));
  const times: number[] = [];
  let end = 0;
  for (const event of ownEvents) {
    const { name, ts, dur = 0, tdur = 0 } = event;
    if (isFrame(event)) times.push(0);
    // What runs inside another one is in its time.
    if (!work.has(name) || ts < end || times.length === 0) continue;
    end = ts + dur;
    times.push((times.pop() ?? 0) + (tdur / 1000) * slowdown);
  }
  return times;
}
