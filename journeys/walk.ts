import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { carriedPhone } from '../sandbox/walker/carriedPhone.ts';
import type { WalkPlan } from '../sandbox/walker/madeWalk.ts';

const walker = readFileSync('sandbox/pages/files/walker.js', 'utf8');

/**
 * Somebody carries the phone along a line from now on, also when the page loads anew. Its positions
 * and steps follow the page's clock: with `page.clock` hours pass at once.
 */
export async function carryAlong(page: Page, plan: WalkPlan): Promise<void> {
  const startedAt = plan.startedAt ?? (await page.evaluate(() => Date.now()));
  const phone = JSON.stringify(carriedPhone({ ...plan, startedAt }));
  const script = `(() => { ${walker}\ncarryPhone(window, ${phone}); })()`;
  await page.addInitScript(script);
  await page.evaluate(script);
}
