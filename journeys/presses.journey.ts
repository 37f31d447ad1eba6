import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member, organiser } from './steps.ts';

declare global {
  interface Window {
    /**
     * For each click, the button where it began, and whether it hit the same one. Undefined while clicks aren't
     * recorded.
     */
    clicks?: { began: string; isSame: boolean }[];
  }
}

const width = 375;
const height = 812;

/** Records clicks and stops them, so that the page doesn't change. */
function countClicks(): void {
  const buttons = 'button, a, [role=button], [role=tab], input, label, summary, textarea';
  const nearest = ({ target }: Event) => (target as Element).closest(buttons);
  let began: Element | null;
  addEventListener('pointerdown', (event) => (began = nearest(event)), true);
  addEventListener(
    'click',
    (event) => {
      if (!window.clicks) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      const name = began?.ariaLabel || began?.textContent || '';
      window.clicks.push({ began: name.trim(), isSame: !began || nearest(event) === began });
    },
    true,
  );
}

/** Taps each button at several places. Returns the buttons that didn't get the click. */
async function touchAll(page: Page): Promise<string[]> {
  const places = await page.evaluate(
    ([right, bottom]) => {
      const found = new Map<string, [number, number]>();
      for (let y = 12; y < bottom; y += 19) {
        for (let x = 14; x < right; x += 29) {
          const [top, ...below] = document.elementsFromPoint(x, y).slice(0, 3);
          if (!top?.closest('button, a, [role=button], [role=tab], label')) continue;
          const key = [top, ...below].map((one) => one.className + one.textContent?.slice(0, 12));
          if (!found.has(key.join())) found.set(key.join(), [x, y]);
        }
      }
      window.clicks = [];
      return [...found.values()];
    },
    [width, height] as const,
  );
  for (const [index, [x, y]] of places.entries()) {
    await page.touchscreen.tap(x, y);
    // An earlier tap would skip the pressed state, in which a button may be smaller.
    const isReleased = (count: number) =>
      window.clicks?.length === count && !document.querySelector('button:active');
    await page.waitForFunction(isReleased, index + 1);
  }
  return page.evaluate(() => {
    const missed = window.clicks?.filter(({ isSame }) => !isSame) ?? [];
    window.clicks = undefined;
    return missed.map(({ began }) => began);
  });
}

for (const [cellphone, location, text] of [
  [member, '/', '人已上车'],
  [member, '/?tabIndex=3', '票夹'],
  [member, '/post_detail?postId=free-places', '活动描述'],
  [organiser, '/?tabIndex=2', '周野'],
  [organiser, '/club_page_v2?clubID=c101&scene=', '人已上车'],
] as const) {
  test(`every button of ${location} is pressed wherever a finger touches it`, async ({ page }) => {
    await logIn(page, cellphone);
    await page.addInitScript(countClicks);
    // Content that arrives later moves the buttons.
    await page.goto(location, { waitUntil: 'networkidle' });
    await expect(page.getByText(text).first()).toBeVisible();
    expect(await touchAll(page)).toEqual([]);
  });
}
