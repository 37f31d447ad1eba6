/*
 * Tests the sheets that the gallery opens from the bottom: choices, texts, dates, time ranges and
 * prices. Before each test the page is opened afresh and a protocol session is kept in `browser`,
 * which the test of the input method needs. Most tests open a sheet by its button, act on it by
 * finger or keys, and read the result from the element with the role `status`.
 */
import type { CDPSession, Page } from '@playwright/test';
import { newFinger } from './finger.ts';
import { expect, openKeyboard, test } from './gallery.ts';

/**
 * Replaced before each test. Tests in one worker run one after another, so they don't disturb each
 * other through it.
 */
let browser: CDPSession;

test.beforeEach(async ({ page }) => {
  browser = await page.context().newCDPSession(page);
  await page.goto('/gallery?group=sheets');
});

async function tap(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name, exact: true }).tap();
}

test('a sheet returns the answer, and none when it is closed in any other way', async ({
  page,
}) => {
  const sheet = page.getByRole('dialog');
  const answer = page.getByRole('status');
  const finger = await newFinger(page);

  await tap(page, '两项');
  await tap(page, '拍照');
  await expect(answer).toHaveText('1');
  // Closing the sheet must return the focus to the button that opened it.
  await expect(page.getByRole('button', { name: '两项' })).toBeFocused();

  // Functions, so that nothing happens until the loop calls them. The barrier is tapped at a
  // height of 100, far above the sheet, and the drag starts at 580, just below its upper edge at
  // 540.
  const waysOut = {
    button: () => tap(page, '关闭'),
    back: () => page.goBack(),
    barrier: () => page.touchscreen.tap(190, 100),
    keyboard: () => page.keyboard.press('Escape'),
    drag: () => finger.drag([190, 580], [190, 800]),
  };
  for (const [way, leave] of Object.entries(waysOut)) {
    await test.step(way, async () => {
      // The 没有回答 of the previous round must be gone, or the last check of this round could pass
      // without a new answer.
      await expect(answer).toBeEmpty();
      await tap(page, '标题');
      await expect(sheet).toHaveAccessibleName('选择俱乐部');
      // Waits until the sheet has finished rising. The drag uses fixed coordinates and would miss
      // a moving sheet.
      await expect.poll(async () => (await sheet.boundingBox())?.y).toBe(540);
      await leave();
      await expect(sheet).toBeHidden();
      await expect(answer).toHaveText('没有回答');
    });
  }
});

test('a field at the end of a sheet moves above the keyboard', async ({ page }) => {
  await tap(page, '写理由');
  const field = page.getByRole('textbox');
  await field.tap();
  await openKeyboard(page);
  await expect.poll(async () => (await field.boundingBox())?.y).toBeLessThan(400);
  await expect(field).toBeInViewport({ ratio: 1 });
});

test('a text beyond its limit can be corrected, but not made longer', async ({ page }) => {
  await tap(page, '比上限长');
  const field = page.getByRole('textbox');
  await field.press('End');
  await field.press('Backspace');
  await expect(field).toHaveValue('山高水长，后会有');
  // Deleting one character has left eight. Of the two inserted here only 无 fits, which brings the
  // text back to its first length of nine and no further.
  await page.keyboard.insertText('无期');
  await expect(field).toHaveValue('山高水长，后会有无');
});

test('a text is written with an input method, above the keyboard', async ({ page }) => {
  await tap(page, '有内容，最多6个字');
  const field = page.getByRole('textbox');
  await expect(field).toBeFocused();
  await openKeyboard(page);
  await expect.poll(async () => (await field.boundingBox())?.y).toBeLessThan(432);

  await field.press('End');
  // The limit is six, and the text already has four characters, as the family counts as one. The
  // nine letters being composed go beyond the limit but must stay, because cutting them would
  // break the input.
  await browser.send('Input.imeSetComposition', {
    text: 'ai chi yu',
    selectionStart: 9,
    selectionEnd: 9,
  });
  await expect(field).toHaveValue('小火龙👨‍👩‍👧ai chi yu');
  await browser.send('Input.insertText', { text: '爱吃鱼' });
  // The limit applies once the word is committed: four characters leave room for two, so 爱吃 stays
  // and 鱼 is dropped.
  await expect(field).toHaveValue('小火龙👨‍👩‍👧爱吃');
  await field.press('Enter');
  await expect(page.getByRole('status')).toHaveText('小火龙👨‍👩‍👧爱吃');
});

test('the wheels of a date offer only days that exist', async ({ page }) => {
  await tap(page, '日期');
  const day = page.getByRole('spinbutton', { name: '日' });
  await expect(day).toHaveAttribute('aria-valuetext', '29日');
  const year = page.getByRole('spinbutton', { name: '年' });
  // The date starts at 29 February 1996. Three steps lead to 1999, which is no leap year, so the
  // day must fall back to 28.
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown']) await year.press(key);
  await expect(day).toHaveAttribute('aria-valuetext', '28日');
  await tap(page, '保存');
  await expect(page.getByRole('status')).toHaveText(/^1999年2月28日/);
});

test('a future time can’t be chosen in the past', async ({ page }) => {
  await tap(page, '从现在起的一周');
  const day = page.getByRole('spinbutton', { name: '日期' });
  await expect(day).toHaveAttribute('aria-valuetext', '今天');
  await day.press('ArrowUp');
  // ArrowUp has nowhere to go from today. If it were counted, ArrowDown would only undo it and the
  // wheel would show 今天 again.
  await day.press('ArrowDown');
  await expect(day).not.toHaveAttribute('aria-valuetext', '今天');
  await tap(page, '保存');
  await expect(page.getByRole('status')).not.toHaveText(/没有回答/);
});

test('wheels that are turned at the same time all keep their value', async ({ page }) => {
  await tap(page, '日期');
  const year = page.getByRole('spinbutton', { name: '年' });
  const month = page.getByRole('spinbutton', { name: '月' });
  // Both scrolls start in one call, so they overlap. A distance of 200 pixels turns each wheel by
  // five values: 1996 becomes 2001, and February becomes July.
  await year.or(month).evaluateAll((wheels) => {
    for (const wheel of wheels) wheel.scrollBy({ top: 200, behavior: 'smooth' });
  });
  await expect(year).toHaveAttribute('aria-valuetext', '2001年');
  await expect(month).toHaveAttribute('aria-valuetext', '7月');
});

test('a time range is chosen in two steps, and a price has its own keyboard', async ({ page }) => {
  const answer = page.getByRole('status');
  await tap(page, '活动时间');
  await tap(page, '下一步');
  await expect(page.getByRole('dialog')).toHaveAccessibleName('结束时间');
  // Otherwise the next tap, at the place of the first one, would count as a double tap.
  await page.getByRole('spinbutton').first().tap();
  await tap(page, '确定');
  await expect(answer).toHaveText(/ 到 /);

  await tap(page, '价格');
  // After the deletion 12. is left, and 7 and 5 make it 12.75. The 9 would be a third decimal and
  // is ignored.
  for (const key of ['删除', '7', '5', '9', '确定']) await tap(page, key);
  await expect(answer).toHaveText('12.75');
});

test('a person without a finger sets a time range and a price by keys', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('活动时间').press('Enter');
  await button('下一步').press('Enter');
  // The pressed button is gone, and the sheet must still answer to keys.
  await expect(page.getByRole('dialog', { name: '结束时间' })).toBeFocused();
  // Escape in the second step leaves the whole sheet instead of going back to the first step.
  await page.keyboard.press('Escape');
  await expect(button('活动时间')).toBeFocused();

  await button('价格').press('Enter');
  // `page.keyboard` types into whatever has the focus, so the sheet must be there before the first
  // key.
  await page.getByRole('dialog').waitFor();
  for (const key of ['Backspace', '7', '5', '9']) await page.keyboard.press(key);
  await button('确定').press('Enter');
  await expect(page.getByRole('status')).toHaveText('12.75');
});
