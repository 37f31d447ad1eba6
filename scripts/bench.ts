import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { type Browser, chromium, type Locator, type Page } from '@playwright/test';
import { logIn, organiser } from '../journeys/steps.ts';
import { startSandbox } from '../sandbox/server.ts';
import { findChromium } from './chromium.ts';

/** How much slower than this machine a cheap phone is. */
const slowdown = 4;
const runs = 5;
const frameMs = 1000 / 60;
const scrollingMs = 3000;
/** Pixels in a second: as fast as somebody can still tell one row from the next. */
const scrollingSpeed = 1500;

interface Figure {
  name: string;
  value: number;
  unit: string;
  target?: number;
}

const phone = {
  viewport: { width: 375, height: 812 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
};

/** The scripts that a page needs before it can be used, as they travel: not what is fetched ahead. */
async function weighScripts(page: Page, open: () => Promise<unknown>): Promise<number> {
  const sizes: Promise<number>[] = [];
  page.on('response', (response) => {
    if (response.request().resourceType() !== 'script') return;
    const size = response.body().then((body) => gzipSync(body).length);
    // A script for later may still be on its way when the page closes.
    sizes.push(size.catch(() => 0));
  });
  await page.addInitScript(() => Object.assign(window, { requestIdleCallback: () => 0 }));
  await open();
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1000;
}

interface Times {
  firstContent: number;
  usable: number;
}

/** From the tap on the icon to the first content and to a page that answers. */
async function timeOpening(page: Page, { path, landmark }: PageToMeasure): Promise<Times> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  await page.goto(path, { waitUntil: 'commit' });
  await landmark(page).first().waitFor();
  return page.evaluate(async () => {
    // The page answers once a task that was asked for now has run.
    await new Promise((resolve) => setTimeout(resolve));
    const paint = performance.getEntriesByName('first-contentful-paint')[0];
    return { firstContent: paint?.startTime ?? Number.NaN, usable: performance.now() };
  });
}

function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}

/** Opened once with nothing at hand, and once with what the phone has kept of the app. */
async function measurePage(
  browser: Browser,
  baseURL: string,
  toMeasure: PageToMeasure,
): Promise<Figure[]> {
  const { name, target, prepare } = toMeasure;
  const cold: Times[] = [];
  const kept: Times[] = [];
  let weight = 0;
  for (let run = 0; run < runs; run += 1) {
    for (const times of [cold, kept]) {
      const isCold = times === cold;
      const serviceWorkers = isCold ? 'block' : 'allow';
      const context = await browser.newContext({ ...phone, baseURL, serviceWorkers });
      const first = await context.newPage();
      await prepare(first);
      if (!isCold) await first.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
      const page = await context.newPage();
      await first.close();
      if (isCold) {
        const session = await context.newCDPSession(page);
        await session.send('Network.setCacheDisabled', { cacheDisabled: true });
      }
      const sent = await weighScripts(page, async () => {
        times.push(await timeOpening(page, toMeasure));
      });
      if (isCold) weight = sent;
      await context.close();
    }
  }
  const medianOf = (times: Times[], key: keyof Times) => median(times.map((time) => time[key]));
  return [
    { name: `${name}: script`, value: weight, unit: 'kB', target },
    {
      name: `${name}: first content`,
      value: medianOf(cold, 'firstContent'),
      unit: 'ms',
      target: 500,
    },
    { name: `${name}: usable`, value: medianOf(cold, 'usable'), unit: 'ms' },
    { name: `${name}: usable, when kept`, value: medianOf(kept, 'usable'), unit: 'ms' },
  ];
}

/** Frames that come too late while somebody runs through the campaigns. */
async function measureScrolling(browser: Browser, baseURL: string): Promise<Figure> {
  const context = await browser.newContext({ ...phone, baseURL });
  const page = await context.newPage();
  await logIn(page, organiser);
  await page.getByRole('article').first().waitFor();
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  const drawn = page.evaluate(async (duration) => {
    const start = await new Promise<number>(requestAnimationFrame);
    let frames = 0;
    for (let now = start; now < start + duration; frames += 1) {
      now = await new Promise<number>(requestAnimationFrame);
    }
    return frames;
  }, scrollingMs);
  await session.send('Input.synthesizeScrollGesture', {
    x: 190,
    y: 600,
    yDistance: (-scrollingSpeed * scrollingMs) / 1000,
    speed: scrollingSpeed,
  });
  const dropped = 1 - (await drawn) / (scrollingMs / frameMs);
  await context.close();
  return { name: 'home tab: dropped frames', value: 100 * Math.max(0, dropped), unit: '%' };
}

interface PageToMeasure {
  name: string;
  path: string;
  /** Is there when the page can be used. */
  landmark: (page: Page) => Locator;
  target: number;
  prepare: (page: Page) => Promise<void>;
}

const pages: PageToMeasure[] = [
  {
    name: 'login page',
    path: '/unauth',
    landmark: (page) => page.getByRole('button', { name: '短信验证码登录' }),
    target: 130,
    prepare: async (page) => {
      await page.goto('/');
      await page.getByRole('button', { name: '同意', exact: true }).click();
      await page.getByRole('button', { name: '短信验证码登录' }).waitFor();
    },
  },
  {
    name: 'home tab',
    path: '/?tabIndex=0',
    landmark: (page) => page.getByRole('article'),
    target: 260,
    prepare: (page) => logIn(page, organiser),
  },
  {
    name: 'campaign page',
    path: '/post_detail?postId=free-places',
    landmark: (page) => page.getByRole('button', { name: '上车 (¥' }),
    target: 260,
    prepare: (page) => logIn(page, organiser),
  },
];

function print(figures: Figure[]): void {
  for (const { name, value, unit, target } of figures) {
    const aim = target === undefined ? '' : `aim ${target} ${unit}`;
    const mark = target !== undefined && value > target ? '  over' : '';
    console.log(`${name.padEnd(32)}${`${value.toFixed(0)} ${unit}`.padStart(10)}   ${aim}${mark}`);
  }
}

const folder = await mkdtemp(join(tmpdir(), 'peltra-bench-'));
const sandbox = await startSandbox({ port: 0, folder });
const browser = await chromium.launch({ executablePath: findChromium() });
try {
  console.log(`Processor slowed ${slowdown} times, median of ${runs} runs.\n`);
  for (const page of pages) print(await measurePage(browser, sandbox.url, page));

  print([await measureScrolling(browser, sandbox.url)]);
} finally {
  await browser.close();
  await sandbox.stop();
  await rm(folder, { recursive: true, force: true });
}
