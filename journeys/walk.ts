import { readFileSync } from 'node:fs';
import { expect, type Page } from '@playwright/test';
import { carriedPhone } from '../sandbox/walker/carriedPhone.ts';
import type { WalkPlan } from '../sandbox/walker/madeWalk.ts';

const walker = readFileSync('sandbox/pages/files/walker.js', 'utf8');

/**
 * Moves the phone along a line from now on, also after a reload. Positions and steps follow the page's clock: with
 * `page.clock`, hours pass at once.
 */
export async function carryAlong(page: Page, plan: WalkPlan): Promise<void> {
  const startedAt = plan.startedAt ?? (await page.evaluate(() => Date.now()));
  const phone = JSON.stringify(carriedPhone({ ...plan, startedAt }));
  const script = `(() => { ${walker}\ncarryPhone(window, ${phone}); })()`;
  await page.addInitScript(script);
  await page.evaluate(script);
}

/** Needs the tab with the map. A workout can't start without a route. */
export async function useFirstRoute(page: Page): Promise<void> {
  const routes = page.getByRole('region', { name: '路线', exact: true });
  await routes.getByRole('article').first().getByRole('button').click();
  await takeRoute(page);
}

/** Uses the route whose page is open. */
export async function takeRoute(page: Page): Promise<void> {
  await declineMaps(page);
  await page.getByRole('button', { name: '使用', exact: true }).click();
  await expect(page.getByText('正在使用')).toBeVisible();
}

/** Declines to download maps over mobile data, whenever the app asks. It asks only if it finds the maps in time. */
export const declineMaps = (page: Page): Promise<void> =>
  page.addLocatorHandler(page.getByRole('heading', { name: '流量提醒' }), () =>
    page.getByRole('button', { name: '关闭', exact: true }).click(),
  );

/** Needs `page.clock`. Advances in steps, so that the phone sends positions on the way. */
export async function passTime(page: Page, seconds: number): Promise<void> {
  for (let passed = 0; passed < seconds; passed += 10) await page.clock.fastForward(10_000);
}
