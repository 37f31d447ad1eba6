import { gzipSync } from 'node:zlib';
import type { Browser, Locator, Page } from '@playwright/test';
import { logIn, organiser } from '../../journeys/steps.ts';
import { type Figure, phone, slowdown } from './figures.ts';

const runs = 7;
/** What blocks a page so long after it has come counts too. */
const settlingMs = 2000;
const network = {
  offline: false,
  latency: 100,
  downloadThroughput: 9_000_000 / 8,
  uploadThroughput: 9_000_000 / 8,
};

interface PageToOpen {
  name: string;
  path: string;
  /** Is there when the page can be used. */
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
  /** Drawn by the app, behind the launch screen until then. */
  firstContent: number;
  largestPaint: number;
  blocked: number;
}

const timeNames: Record<keyof Times, string> = {
  firstContent: 'first content',
  largestPaint: 'largest paint',
  blocked: 'blocked',
};

/** Opens each page with nothing at hand, on a cheap phone with a fair network. */
export async function measureOpening(browser: Browser, baseURL: string): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const page of pages) {
    const context = await browser.newContext({ ...phone, baseURL, serviceWorkers: 'block' });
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

/** The scripts that a page needs before it can be used, as they travel: not what is fetched ahead. */
async function weighScripts(page: Page, { path, landmark }: PageToOpen): Promise<number> {
  const sizes: Promise<number>[] = [];
  page.on('response', (response) => {
    if (response.request().resourceType() !== 'script') return;
    sizes.push(response.body().then((body) => gzipSync(body).length));
  });
  await page.addInitScript(() => Object.assign(window, { requestIdleCallback: () => 0 }));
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
  await session.send('Network.emulateNetworkConditions', network);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  await page.addInitScript(() => {
    const times = { firstContent: Number.NaN, largestPaint: Number.NaN, blocked: 0 };
    Object.assign(window, { times });
    new PerformanceObserver((list) => {
      for (const { startTime } of list.getEntries()) times.largestPaint = startTime;
    }).observe({ type: 'largest-contentful-paint', buffered: true });
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) times.blocked += duration - 50;
    }).observe({ type: 'longtask', buffered: true });
    let hasLaunchScreen = false;
    const launch = new MutationObserver(() => {
      const isThere = document.getElementById('launch-screen') !== null;
      hasLaunchScreen ||= isThere;
      if (!hasLaunchScreen || isThere) return;
      launch.disconnect();
      requestAnimationFrame((now) => {
        times.firstContent = now;
      });
    });
    launch.observe(document, { childList: true, subtree: true });
  });
  await page.goto(path, { waitUntil: 'commit' });
  await landmark(page).first().waitFor();
  await page.waitForTimeout(settlingMs);
  const times = await page.evaluate(() => (window as unknown as { times: Times }).times);
  await page.close();
  return times;
}
