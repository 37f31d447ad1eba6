import { gzipSync } from 'node:zlib';
import type { Browser, Locator, Page } from '@playwright/test';
import { logIn, organiser } from '../../journeys/steps.ts';
import { type Figure, phone, slowdown } from './figures.ts';

const runs = 7;
/** Long tasks after the page has appeared count, too. */
const settlingMs = 3000;
const network = {
  offline: false,
  latency: 100,
  downloadThroughput: 9_000_000 / 8,
  uploadThroughput: 9_000_000 / 8,
};

interface PageToOpen {
  name: string;
  path: string;
  /** Visible when the page can be used. */
  landmark: (page: Page) => Locator;
  prepare: (page: Page) => Promise<unknown>;
  aims: Partial<Times> & { script: number };
}

const pages: PageToOpen[] = [
  {
    name: 'log-in page',
    path: '/unauth',
    landmark: (page) => page.getByRole('button', { name: '短信验证码登录' }),
    prepare: async (page) => {
      await page.goto('/');
      await page.getByRole('button', { name: '同意', exact: true }).click();
      await page.getByRole('button', { name: '短信验证码登录' }).waitFor();
    },
    aims: { script: 90, firstContent: 500, largestPaint: 900, blocked: 200 },
  },
  {
    name: 'home tab',
    path: '/?tabIndex=0',
    landmark: (page) => page.getByRole('article'),
    prepare: (page) => logIn(page, organiser),
    aims: { script: 180, firstContent: 700, largestPaint: 1500, blocked: 300 },
  },
];

interface Times {
  /** When the app replaces the launch screen. */
  firstContent: number;
  largestPaint: number;
  blocked: number;
}

const timeNames: Record<keyof Times, string> = {
  firstContent: 'first content',
  largestPaint: 'largest paint',
  blocked: 'blocked',
};

/** Opens each page with an empty cache, on a cheap phone with an average network. */
export async function measureOpening(browser: Browser, baseURL: string): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const page of pages) {
    const context = await browser.newContext({ ...phone, baseURL });
    const first = await context.newPage();
    await page.prepare(first);
    await first.close();
    const weight = await weighScripts(await context.newPage(), page);
    const times: Times[] = [];
    for (let run = 0; run < runs; run += 1) {
      times.push(await timeOpening(await context.newPage(), page));
    }
    await context.close();
    const { name, aims } = page;
    figures.push({ name: `${name}: script`, unit: 'kB', values: [weight], aim: aims.script });
    for (const key of Object.keys(timeNames) as (keyof Times)[]) {
      const values = times.map((time) => time[key]);
      figures.push({ name: `${name}: ${timeNames[key]}`, unit: 'ms', values, aim: aims[key] });
    }
  }
  return figures;
}

/** The compressed size of the scripts that a page waits for, without prefetching. */
async function weighScripts(page: Page, { path, landmark }: PageToOpen): Promise<number> {
  const sizes: Promise<number>[] = [];
  page.on('response', (response) => {
    if (response.request().resourceType() !== 'script') return;
    sizes.push(response.body().then((body) => gzipSync(body).length));
  });
  // As text, since tsx adds a helper to nested functions that doesn't exist in the page.
  await page.addInitScript({ content: 'window.requestIdleCallback = () => 0' });
  await page.goto(path);
  await landmark(page).first().waitFor();
  const weight = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1000;
  await page.close();
  return weight;
}

async function timeOpening(page: Page, { path, landmark }: PageToOpen): Promise<Times> {
  const session = await page.context().newCDPSession(page);
  await session.send('Network.enable');
  await session.send('Network.setCacheDisabled', { cacheDisabled: true });
  await session.send('Network.setBypassServiceWorker', { bypass: true });
  await session.send('Network.emulateNetworkConditions', network);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  await page.goto(path, { waitUntil: 'commit' });
  // Don't query the page before: this would add to the blocked time.
  await page.waitForTimeout(settlingMs);
  await landmark(page).first().waitFor();
  const times = await page.evaluate(readTimes);
  await page.close();
  return times;
}

/** Runs after the page has loaded: an earlier script would be measured, too. */
async function readTimes(): Promise<Times> {
  const times = { firstContent: Number.NaN, largestPaint: Number.NaN, blocked: 0 };
  for (const { startTime } of performance.getEntriesByName('first-page')) {
    times.firstContent = startTime;
  }
  for (const type of ['largest-contentful-paint', 'longtask']) {
    await new Promise<void>((resolve) => {
      new PerformanceObserver((list) => {
        for (const { startTime, duration } of list.getEntries()) {
          if (type === 'longtask') times.blocked += duration - 50;
          else times.largestPaint = startTime;
        }
        resolve();
      }).observe({ type, buffered: true });
      setTimeout(resolve, 200); // a page without long tasks has nothing to tell
    });
  }
  return times;
}
