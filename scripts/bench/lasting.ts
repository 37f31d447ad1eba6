/*
 * Logs in once and uses the same page throughout, so that whatever the app leaves behind adds up.
 * First it counts the frames that each tab and a campaign draw while nobody touches them. Then it
 * opens and leaves the campaign repeatedly and compares the number of DOM nodes before and after.
 */
import type { Browser, Page } from '@playwright/test';
import { logIn, organiser, showTab } from '../../journeys/steps.ts';
import { type Figure, phone } from './figures.ts';
import { recordTrace } from './trace.ts';

const restMs = 3000;
/** Wait for the page's animation and for prefetching. */
const settlingMs = 4000;
const openings = 20;

const tabs = ['Peltra', '路线', '消息', '我的'];

/** Measures the cost of the open app: frames, memory and scrolling. */
export async function measureLasting(browser: Browser, baseURL: string): Promise<Figure[]> {
  const context = await browser.newContext({ ...phone, baseURL });
  const page = await context.newPage();
  await logIn(page, organiser);
  const figures: Figure[] = [];
  const countRest = async (name: string) => {
    const values = [await countFrames(browser, page)];
    // With an aim of 0, a single frame is already a miss.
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
  // The baseline comes after the first opening, so what is created once and kept doesn't count.
  // The loop starts at 1 and adds the other 19 openings. Two nodes left by each would give 38 and
  // pass; three would give 57 and miss the aim of 50.
  const afterOne = await countNodes(page);
  for (let opening = 1; opening < openings; opening += 1) {
    await openCampaign(page);
    await page.goBack();
  }
  const kept = (await countNodes(page)) - afterOne;
  // Allow some: a toast or a badge may have appeared meanwhile.
  figures.push({ name: `nodes kept by ${openings} openings`, unit: '', values: [kept], aim: 50 });

  await context.close();
  return figures;
}

async function openCampaign(page: Page): Promise<void> {
  await page.getByRole('article').first().getByRole('button').first().click();
  await page.getByRole('button', { name: /上车/ }).first().waitFor();
}

async function countFrames(browser: Browser, page: Page): Promise<number> {
  await page.waitForTimeout(settlingMs);
  const trace = await recordTrace(browser, () => page.waitForTimeout(restMs));
  return trace.filter(({ name }) => name === 'BeginCommitCompositorFrame').length;
}

async function countNodes(page: Page): Promise<number> {
  await page.getByRole('navigation').waitFor();
  await page.waitForTimeout(settlingMs);
  // The counters include detached nodes that scripts still hold, which a query of the document
  // would not find.
  const session = await page.context().newCDPSession(page);
  // The first collection can release objects that hold others.
  for (let round = 0; round < 3; round += 1) await session.send('HeapProfiler.collectGarbage');
  const { nodes } = await session.send('Memory.getDOMCounters');
  await session.detach();
  return nodes;
}
