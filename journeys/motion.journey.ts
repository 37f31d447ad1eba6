/*
 * Measures things that move: a panel with two resting heights, and a dialog and a footer that make
 * room for the keyboard. Positions come from bounding boxes and are polled until the movement ends
 * at the expected pixel. With the keyboard open, the expected values place the lower edge of the
 * free area at 480 px.
 */
import { newFinger } from './finger.ts';
import { expect, openKeyboard, test } from './gallery.ts';

test('a panel has two heights, and the page below it stays usable', async ({ page }) => {
  await page.goto('/gallery?group=panel');
  const finger = await newFinger(page);
  const panel = page.getByRole('region', { name: '路线' });
  // Rounds, as boxes can have fractions. A missing box counts as 0, which is neither of the two
  // resting places.
  const top = async () => Math.round((await panel.boundingBox())?.y ?? 0);
  // The upper edge rests at 481 px, which leaves 331 px of the panel in view.
  const restsBelow = () => expect.poll(top).toBe(812 - 331);
  const restsAbove = () => expect.poll(top).toBe(94);
  const pause = () => page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 120)));

  await restsBelow();
  await page.getByRole('button', { name: '点地图' }).tap();
  await expect(page.getByRole('status')).toHaveText('地图');

  await finger.drag([180, 600], [180, 490], pause); // 110 px are too little
  await restsBelow();
  await finger.drag([180, 600], [180, 470], pause); // 130 px are enough
  await restsAbove();

  const first = page.getByRole('button', { name: '第1条路线' });
  // With the panel up, the same finger movement scrolls the routes and leaves the panel where it
  // is.
  await finger.drag([180, 600], [180, 300], pause);
  await expect(first).not.toBeInViewport();
  await restsAbove();
  // This pull is 400 px long and the one before was 300 px, yet the rest must not move the panel:
  // a gesture that began by scrolling stays with the list.
  await finger.drag([180, 300], [180, 700], pause);
  await expect(first).toBeInViewport();
  await restsAbove();
  // Now the list is at its start, so a pull down reaches the panel.
  await finger.drag([180, 300], [180, 600], pause);
  await restsBelow();

  await page.getByRole('button', { name: '展开' }).press('Enter');
  await restsAbove();
  await page.getByRole('button', { name: '收起' }).press('Enter');
  await restsBelow();
  await page.keyboard.press('Shift+Tab'); // to the last route, far below the edge
  // Focus on a route out of view has to raise the panel, or keyboard users would lose sight of it.
  await restsAbove();
  await expect(page.getByRole('button', { name: '第24条路线' })).toBeInViewport();
});

test('a dialog keeps a text that can’t be saved, and is centred above the keyboard', async ({
  page,
}) => {
  await page.goto('/gallery?group=feedback');
  await page.getByRole('button', { name: '第一次存不上' }).tap();
  const dialog = page.getByRole('alertdialog', { name: '给路线起个名字' });
  const field = dialog.getByRole('textbox');
  await expect(field).toBeFocused();
  await openKeyboard(page);
  // The centre of the dialog must be at 240, half of the 480 px above the keyboard.
  await expect
    .poll(async () => {
      const { y = 0, height = 0 } = (await dialog.boundingBox()) ?? {};
      return Math.round(y + height / 2);
    })
    .toBe(240);

  await field.fill('九溪十八涧');
  await dialog.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('没有保存成功')).toBeVisible();
  await expect(field).toHaveValue('九溪十八涧');
  // The second attempt succeeds with the text that was kept, without typing it again.
  await dialog.getByRole('button', { name: '确定' }).click();
  await expect(page.getByRole('status').filter({ hasText: '九溪十八涧' })).toBeVisible();
});

test('the footer of a page is above the keyboard, and the field is visible', async ({ page }) => {
  await page.goto('/gallery?group=footer');
  await page.getByRole('textbox').tap();
  await openKeyboard(page);
  const button = page.getByRole('button', { name: '保存' });
  // The button's lower edge ends at 468 px, 12 px above the keyboard.
  await expect
    .poll(async () => {
      const { y = 0, height = 0 } = (await button.boundingBox()) ?? {};
      return y + height;
    })
    .toBe(480 - 12);
  // Read once, since the footer has come to rest by now. The field must end above 408 px to be
  // clear of the footer.
  const { y = 0, height = 0 } = (await page.getByRole('textbox').boundingBox()) ?? {};
  expect(y + height).toBeLessThan(480 - 72);
});
