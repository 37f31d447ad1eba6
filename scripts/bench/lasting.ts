import type { Browser, Page } from '@playwright/test';
import { logIn, organiser, showTab } from '../../journeys/steps.ts';
import { type Figure, phone, slowdown } from './figures.ts';

const restMs = 3000;
/** Wait for the page's animation and for prefetching. */
const settlingMs = 4000;
const openings = 20;
const frameMs = 1000 / 60;
const scrollingMs = 3000;
/** Pixels per second. Faster than this, people can't tell rows apart. */
const scrollingSpeed = 1500;

const tabs = ['Peltra', '路线', '消息', '我的'];

/** Measures the cost of the open app: frames, memory and scrolling. */
export async function measureLasting(browser: Browser, baseURL: string): Promise<Figure[]> {
  const context = await browser.newContext({ ...phone, baseURL });
  const page = await context.newPage();
  await logIn(page, organiser);
  const figures: Figure[] = [];
  const countRest = async (name: string) => {
    const values = [await countFrames(browser, page)];
    figures.push({ name: `${name}: frames at rest`, unit: '', values, aim: 0 });
  };
  for (const tab of tabs) {
    await showTab(page, tab);
    await countRest(`tab ${tab}`);
  }

  await showTab(page, 'Peltra');
  await openCampaign(page);
  await countRest('campaign');
  await page.goBack();
  const afterOne = await countNodes(page);
  for (let opening = 1; opening < openings; opening += 1) {
    await openCampaign(page);
    await page.goBack();
  }
  const kept = (await countNodes(page)) - afterOne;
  // Allow some: a toast or a badge may have appeared meanwhile.
  figures.push({ name: `nodes kept by ${openings} openings`, unit: '', values: [kept], aim: 50 });

  figures.push(await measureScrolling(page));
  await context.close();
  return figures;
}

async function openCampaign(page: Page): Promise<void> {
  await page.getByRole('article').first().getByRole('button').first().click();
  await page.getByRole('button', { name: /上车/ }).first().waitFor();
}

/** Counts frames by tracing: a counter in the page would cause frames itself. */
async function countFrames(browser: Browser, page: Page): Promise<number> {
  await page.waitForTimeout(settlingMs);
  const session = await browser.newBrowserCDPSession();
  let frames = 0;
  session.on('Tracing.dataCollected', ({ value }) => {
    frames += value.filter(({ name }) => String(name) === 'BeginCommitCompositorFrame').length;
  });
  const isComplete = new Promise((resolve) => session.once('Tracing.tracingComplete', resolve));
  await session.send('Tracing.start', {
    transferMode: 'ReportEvents',
    traceConfig: { includedCategories: ['devtools.timeline'], excludedCategories: ['*'] },
  });
  await page.waitForTimeout(restMs);
  await session.send('Tracing.end');
  await isComplete;
  await session.detach();
  return frames;
}

async function countNodes(page: Page): Promise<number> {
  await page.getByRole('navigation').waitFor();
  await page.waitForTimeout(settlingMs);
  const session = await page.context().newCDPSession(page);
  // The first collection can release objects that hold others.
  for (let round = 0; round < 3; round += 1) await session.send('HeapProfiler.collectGarbage');
  const { nodes } = await session.send('Memory.getDOMCounters');
  await session.detach();
  return nodes;
}

/** Counts late frames while the list of campaigns scrolls. */
async function measureScrolling(page: Page): Promise<Figure> {
  const session = await page.context().newCDPSession(page);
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
  return { name: 'home tab: dropped frames', unit: '%', values: [100 * Math.max(0, dropped)] };
}
