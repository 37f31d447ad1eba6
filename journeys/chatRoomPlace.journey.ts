/*
 * Checks where the messages stand on the screen, in the chat room that the gallery shows. The
 * tests measure inside the page: the gap under the newest message, the height of the scrolled
 * content, and the top of the message being read. Then they open a panel, load older messages or
 * receive new ones, and compare with the first measurement.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './gallery.ts';
import { messageField } from './steps.ts';

test.use({ permissions: ['microphone'] });

const list = (page: Page) => page.getByRole('main').locator('[data-scrolls]');
const rows = (page: Page) => page.getByRole('main').getByRole('listitem');

async function openChat(page: Page): Promise<void> {
  await page.goto('/gallery');
  await page.getByRole('button', { name: /^chatRoom/ }).click();
  await expect(rows(page).last()).toBeInViewport();
}

/** The space between the newest message and the bar. */
const readGap = (page: Page) =>
  list(page).evaluate((scroller) => {
    const last = [...scroller.querySelectorAll('li')].at(-1) as HTMLElement;
    // With a list that ends at 700 pixels and a last message that ends at 688, the gap is 12.
    return scroller.getBoundingClientRect().bottom - last.getBoundingClientRect().bottom;
  });

test('the newest message stays above the bar when something opens below it', async ({ page }) => {
  await openChat(page);
  const gap = await readGap(page);
  for (const name of ['表情', '键盘', '更多', '语音']) {
    await page.getByRole('main').getByRole('button', { name, exact: true }).tap();
    await expect.poll(() => readGap(page)).toBe(gap);
    await expect(rows(page).last()).toBeInViewport({ ratio: 1 });
  }
});

test('older messages stay in place while they are read', async ({ page }) => {
  await openChat(page);
  const readHeight = () => list(page).evaluate(({ scrollHeight }) => scrollHeight);
  const height = await readHeight();
  // Offsets are negative here: zero is the newest end, so minus the whole height gets clamped at
  // the oldest loaded message.
  await list(page).evaluate((scroller) => scroller.scrollTo(0, -scroller.scrollHeight));
  const read = rows(page).filter({ hasText: '9983 ' });
  const readTop = async () => Math.round((await read.boundingBox())?.y ?? Number.NaN);
  const top = await readTop();
  // Only after this growth does an unchanged top prove anything: older messages have been added by
  // then.
  await expect.poll(readHeight).toBeGreaterThan(height + 500);
  expect(await readTop()).toBe(top);

  // The function runs in the browser and can't see the test's variables, so the text is handed
  // over as an argument.
  const hear = (text: string) =>
    page.evaluate(
      (said) => (window as unknown as { hearMessage(text: string): void }).hearMessage(said),
      text,
    );
  const longer = await readHeight();
  for (const text of ['到了', '在门口', '看到你们了']) await hear(text);
  await expect.poll(readHeight).toBeGreaterThan(longer + 100);
  expect(await readTop()).toBe(top);

  await messageField(page).fill('来了');
  await expect(rows(page).last()).toBeInViewport({ ratio: 1 });
  // Moves 600 pixels away from the newest message. Sending one's own has to bring the list back.
  await list(page).evaluate((scroller) => scroller.scrollTo(0, -600));
  await expect(rows(page).last()).not.toBeInViewport();
  await page.keyboard.press('Enter');
  await expect(rows(page).last()).toContainText('来了');
  await expect(rows(page).last()).toBeInViewport({ ratio: 1 });
  await hear('走吧');
  await expect(page.getByText('走吧')).toBeInViewport({ ratio: 1 });
});
