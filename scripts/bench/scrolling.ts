import type { Browser, Page } from '@playwright/test';
import { logIn, organiser } from '../../journeys/steps.ts';
import { type Figure, phone } from './figures.ts';
import { recordTrace, type TraceEvent } from './trace.ts';

const runs = 5;
const frames = 180;
/** Pixels per frame. Faster than this, people can't tell rows apart. */
const speed = 25;
/** Wait for the rows and pictures around the viewport. */
const settlingMs = 2500;
const aim = 12;
/** The time of the test work in `scroll` on a cheap phone. A quiet machine with 8 cores needed a quarter of it. */
const phoneWorkMs = 0.4;

/** A person with more than a screen of pets. */
const collector = '13800000005';

interface List {
  name: string;
  path: string;
  /** Undefined for a page of the gallery, which needs no log-in. */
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
 * Measures the main thread while new rows come into view: the script, style and layout between two frames. Painting runs on
 * other threads on a phone. The browser isn't throttled; the CPU time is multiplied instead, so waiting doesn't count. Test
 * work in each frame tells by how much: the speed of a shared machine changes by a quarter within minutes.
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
      // Use a new page: the mouse of the log-in would hover over the moving rows.
      const page = await context.newPage();
      await page.goto(list.path);
      await page.locator(list.row).first().waitFor();
      await page.waitForTimeout(settlingMs);
      let workMs = Number.NaN;
      const trace = await recordTrace(browser, async () => {
        workMs = await scroll(page, list);
      });
      values.push((averageBusyHalf(countFrames(trace)) * phoneWorkMs) / workMs);
      await page.close();
    }
    await context.close();
    figures.push({ name: `${list.name}: page thread in a busy frame`, unit: 'ms', values, aim });
  }
  return figures;
}

/** Resolves to the average time of the test work, which runs once in each frame. */
const scroll = (page: Page, { row, direction }: List): Promise<number> =>
  page
    .locator(row)
    .first()
    .evaluate(
      async (element, { frames, step }) => {
        let scroller = element.parentElement as HTMLElement;
        while (!/auto|scroll/.test(getComputedStyle(scroller).overflowY)) {
          scroller = scroller.parentElement as HTMLElement;
        }
        let workMs = 0;
        for (let frame = 1; frame <= frames; frame += 1) {
          scroller.scrollTop = frame * step;
          await new Promise(requestAnimationFrame);
          const start = performance.now();
          const rows = document.createElement('ul');
          for (let row = 0; row < 60; row += 1) {
            rows.append(document.createElement('li'));
            (rows.lastElementChild as Element).textContent = `row ${row}`;
          }
          workMs += performance.now() - start;
        }
        return workMs / frames;
      },
      { frames, step: speed * direction },
    );

/** Most frames only move the list and cost almost nothing. The others are those that can be late. */
function averageBusyHalf(times: readonly number[]): number {
  const busy = times.toSorted((a, b) => b - a).slice(0, Math.ceil(times.length / 2));
  return busy.reduce((sum, time) => sum + time, 0) / busy.length;
}

/** Without animation frame callbacks: here, only the scrolling itself and the test work run in them. */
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
    // The time of an event includes nested events.
    if (!work.has(name) || ts < end || times.length === 0) continue;
    end = ts + dur;
    times.push((times.pop() ?? 0) + tdur / 1000);
  }
  return times;
}
