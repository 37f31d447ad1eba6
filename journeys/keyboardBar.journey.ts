/*
 * Checks the message bar with its emoji panel in the gallery: where the bar stands while panel and
 * keyboard take turns, and what the panel does to the text. A desktop browser has no screen
 * keyboard, so the first test imitates one by shrinking the visual viewport, and records the bar's
 * position in each frame to catch even a short jump. The second works on the text alone.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './gallery.ts';
import { awaitStored, messageField } from './steps.ts';

const keyboardHeight = 332;

/** Covers the lower part of the screen, as a phone's keyboard does. 0 closes it. */
async function setKeyboard(page: Page, height: number): Promise<void> {
  await page.evaluate((height) => {
    // The own property hides the browser's getter. It has to be configurable, or the next call
    // with another height would throw. Nothing fires by itself, so the resize event is sent by
    // hand.
    const viewport = window.visualViewport as VisualViewport;
    Object.defineProperty(viewport, 'height', { value: innerHeight - height, configurable: true });
    viewport.dispatchEvent(new Event('resize'));
  }, height);
}

/** Records the lower edge of the bar in each frame. */
const watchBar = (page: Page) =>
  page.evaluate(() => {
    // A set keeps each place once, so a bar that never moves leaves a single number, however many
    // frames pass.
    const seen = new Set<number>();
    const bar = document.querySelector('textarea')?.parentElement as Element;
    const look = () => {
      seen.add(Math.round(bar.getBoundingClientRect().bottom));
      requestAnimationFrame(look);
    };
    look();
    // Puts the reader on `window`, as a later `evaluate` can't reach the variables of this one.
    Object.assign(window, { readBarPlaces: () => [...seen] });
  });

const readBarPlaces = (page: Page) =>
  page.evaluate(() => (window as unknown as { readBarPlaces(): number[] }).readBarPlaces());

test('the emoji replace the keyboard and back, and the bar stays in place', async ({ page }) => {
  await page.goto('/gallery');
  await page.getByRole('button', { name: 'keyboardBar' }).click();
  const field = messageField(page);
  const emoji = page.getByRole('region', { name: '全部表情' });
  const readEnd = async () => {
    const box = await field.locator('..').boundingBox();
    return Math.round((box?.y ?? 0) + (box?.height ?? 0));
  };
  // Measured before the keyboard opens, as the reference for all later positions.
  const lowest = await readEnd();

  await field.tap();
  // The panel gets the height of the keyboard, once that has stopped changing.
  await awaitStored(page, 'keyboard_height', () => setKeyboard(page, keyboardHeight));
  await expect.poll(readEnd).toBe(lowest - keyboardHeight);
  // Starts only when the bar has arrived above the keyboard, or its way up would be recorded too.
  await watchBar(page);
  await page.getByRole('button', { name: '表情' }).tap();
  await expect(emoji).toBeVisible();
  await expect(field).not.toBeFocused();
  await setKeyboard(page, 0);
  await field.tap();
  await setKeyboard(page, keyboardHeight);
  await expect(emoji).toHaveCount(0);
  // One place in all frames: neither the panel nor the returning keyboard has moved the bar.
  expect(await readBarPlaces(page)).toEqual([lowest - keyboardHeight]);

  await test.step('back closes the panel first, and then the page', async () => {
    await page.getByRole('button', { name: '表情' }).tap();
    await setKeyboard(page, 0);
    await page.goBack();
    await expect(emoji).toHaveCount(0);
    await expect.poll(readEnd).toBe(lowest);
    await expect(field).toBeVisible();
  });
});

test('emoji are inserted and deleted at the caret', async ({ page }) => {
  await page.goto('/gallery?group=keyboardBar');
  const field = messageField(page);
  await field.fill('山高水长');
  // Two steps left put the caret between 山高 and 水长.
  await field.press('ArrowLeft');
  await field.press('ArrowLeft');
  await page.getByRole('button', { name: '表情' }).tap();
  const surfer = page.getByRole('button', { name: '🏄‍♀️' });
  await surfer.tap();
  await surfer.tap();
  await expect(field).toHaveValue('山高🏄‍♀️🏄‍♀️水长');
  // The surfer consists of several code points joined together. Deleting has to remove it as a
  // whole, not just its last part.
  await page.getByRole('button', { name: '删除' }).tap();
  await expect(field).toHaveValue('山高🏄‍♀️水长');

  // The text has a max length, and inserting never removes old characters.
  for (let count = 0; count < 18; count++) await surfer.tap();
  // One surfer is five UTF-16 units, so 16 of them and the four characters make 84. Another would
  // need 89, which is too long, so the remaining taps insert nothing, not even a part.
  await expect(field).toHaveValue(`山高${'🏄‍♀️'.repeat(16)}水长`);
  await page.getByRole('button', { name: '删除' }).tap();
  await expect(field).toHaveValue(`山高${'🏄‍♀️'.repeat(15)}水长`);
  await page.getByRole('button', { name: '键盘' }).tap();
  // The caret has stayed behind the last emoji, so the typed text lands before 水长.
  await page.keyboard.type('，好');
  await expect(field).toHaveValue(`山高${'🏄‍♀️'.repeat(15)}，水长`);
  await page.getByRole('button', { name: '表情' }).tap();
  await page.getByRole('button', { name: '发送' }).tap();
  await expect(page.getByRole('listitem').last()).toHaveText(`山高${'🏄‍♀️'.repeat(15)}，水长`);
});
