/*
 * Looks for cut texts on a small screen with enlarged letters. `expectWholeTexts` opens an
 * address, enlarges the root font, waits for a text that proves the content has arrived, and then
 * expects an empty list from `listCutTexts`. That function runs inside the page and compares the
 * place of each relevant text with the boxes around it.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member, organiser } from './steps.ts';

const viewport = { width: 320, height: 568 };
/** 1.3 times the usual one. */
const largestSize = '20.8px';

test.use({ viewport });

/** Returns the times, the amounts and the labels of buttons of which a box hides a part. */
const listCutTexts = (page: Page) =>
  page.evaluate(() => {
    const timeOrAmount = /\d\d:\d\d|[¥￥] ?\d/;
    const longestLabel = 12;
    const cut: string[] = [];
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode;
      const content = text.textContent ?? '';
      const parent = text.parentElement;
      const label = parent?.closest('button')?.textContent ?? '';
      // A whole card can be a button as well. Its text is longer than 12 characters, so it doesn't
      // count as a label.
      const isLabel = label !== '' && label.length <= longestLabel;
      // Descriptions may be folded.
      const isFact = timeOrAmount.test(content) && content.length < 60;
      if (!parent?.checkVisibility() || parent.closest('[inert]') || !(isLabel || isFact)) continue;
      // A range measures the text itself. The box of its element can be narrower than the text
      // that runs out of it.
      const range = document.createRange();
      range.selectNodeContents(text);
      const { right, bottom } = range.getBoundingClientRect();
      for (let box: Element | null = parent; box; box = box.parentElement) {
        const { display, overflowX, overflowY } = getComputedStyle(box);
        const edge = box.getBoundingClientRect();
        // Overflow has no effect on inline boxes, so they can't hide anything.
        const hides = (overflow: string) => display !== 'inline' && /hidden|clip/.test(overflow);
        // Small overlaps are tolerated: against an edge at 300, a text that ends at 300.8 passes
        // and one that ends at 301.5 is cut.
        const isTooWide = hides(overflowX) && right > edge.right + 1;
        if (isTooWide || (hides(overflowY) && bottom > edge.bottom + 3)) {
          cut.push(content);
          break;
        }
        // What lies beyond a scrolling box can be scrolled into view, so the boxes further out
        // don't matter.
        if (/auto|scroll/.test(overflowX + overflowY)) break;
      }
    }
    return cut;
  });

async function expectWholeTexts(page: Page, address: string, arrived: RegExp): Promise<void> {
  await page.goto(address);
  // Repeated for each address, because `goto` loads a new document without this style.
  await page.evaluate((size) => {
    document.documentElement.style.fontSize = size;
  }, largestSize);
  await expect(page.getByText(arrived).first()).toBeVisible();
  // The list is read once, without retries, and the address is added to the message of a failure.
  expect(await listCutTexts(page), address).toEqual([]);
}

test('a low and narrow phone with large text shows times, prices and buttons completely', async ({
  page,
  openPhone,
}) => {
  await logIn(page, member);
  await expectWholeTexts(page, '/post_detail?postId=free-places', /上车 .¥/);
  const order = '/place_order?postId=free-places&campaignId=free-places-1';
  await expectWholeTexts(page, order, /退款金额/);
  await expectWholeTexts(page, '/ticket_wallet', /我要验票/);

  const phone = await openPhone(organiser);
  await phone.setViewportSize(viewport);
  await expectWholeTexts(phone, '/post_detail?postId=longjing', /^管理$/);
  await expectWholeTexts(phone, '/operate_stats_page', /当前可提现金额/);
});
