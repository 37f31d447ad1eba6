/*
 * Tries the gallery's swipeable rows and its countdown. The swipe tests find a row by its exact
 * name, take its middle with `middleOf` and drag from there by finger or mouse, then look at
 * whether its 删除 button has come into the viewport. The countdown test replaces the page's clock
 * and pretends to hide the page through `showPage`, so that no real time has to pass.
 */
import type { Page } from '@playwright/test';
import { newFinger } from './finger.ts';
import { expect, test } from './gallery.ts';

const row = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * The delete buttons share one name, so this one is found through the list item that holds the
 * row.
 */
const deletion = (page: Page, name: string) =>
  page
    .getByRole('listitem')
    .filter({ has: row(page, name) })
    .getByRole('button', { name: '删除' });

/**
 * Measured at the moment of the call, as rows move when they are pushed or scrolled. A box at 0,
 * 100 that is 390 wide and 72 high gives 195, 136. Without a box there is nothing to drag, so it
 * throws the name of the row.
 */
async function middleOf(page: Page, name: string): Promise<[x: number, y: number]> {
  const box = await row(page, name).boundingBox();
  if (!box) throw new Error(`${name} is not there`);
  return [box.x + box.width / 2, box.y + box.height / 2];
}

test('a row is pushed aside to be deleted, among lists and tabs that scroll too', async ({
  page,
}) => {
  await page.goto('/gallery?group=swipes');
  await row(page, '消息1').waitFor();
  const finger = await newFinger(page);
  // A negative `right` pushes to the left, and a negative `down` pushes up.
  const push = async (name: string, right: number, down = 0) => {
    const [x, y] = await middleOf(page, name);
    await finger.drag([x, y], [x + right, y + down]);
  };

  await test.step('one at a time', async () => {
    await push('消息2', -100);
    await expect(deletion(page, '消息2')).toBeInViewport({ ratio: 1 });
    await push('消息4', -100);
    await expect(deletion(page, '消息4')).toBeInViewport({ ratio: 1 });
    // Opening another row must close this one. The viewport is checked because `toBeVisible` also
    // accepts an element that lies outside it.
    await expect(deletion(page, '消息2')).not.toBeInViewport();
  });

  await test.step('a tap closes it first', async () => {
    // The same row is clicked twice in this step: the first click may only close it, and the
    // second opens the message.
    await row(page, '消息4').click({ position: { x: 200, y: 20 } });
    await expect(deletion(page, '消息4')).not.toBeInViewport();
    await expect(page.getByText('打开消息4')).toHaveCount(0);
    await row(page, '消息4').click();
    await expect(page.getByText('打开消息4')).toBeVisible();
  });

  await test.step('the list still scrolls, and the tabs still change', async () => {
    // With 20 pixels to the left and 200 up, the move is mainly vertical, so it must scroll the
    // list and leave the row closed.
    await push('消息5', -20, -200);
    await expect(row(page, '消息1')).not.toBeInViewport();
    await expect(deletion(page, '消息5')).not.toBeInViewport();
    await page.getByRole('tab', { name: '徒步' }).click();
    await expect(row(page, '徒步3')).toBeInViewport({ ratio: 1 });
    await push('徒步3', 250);
    await expect(page.getByRole('tab', { name: '消息' })).toHaveAttribute('aria-selected', 'true');
  });

  await test.step('with the keyboard', async () => {
    await row(page, '消息8').focus();
    // Focus moves from the row to its delete button, which must then slide into view without any
    // push.
    await page.keyboard.press('Tab');
    await expect(deletion(page, '消息8')).toBeInViewport({ ratio: 1 });
    await page.keyboard.press('Enter');
    await page.getByRole('button', { name: '确定' }).click();
    await expect(row(page, '消息8')).toHaveCount(0);
  });
});

test.describe('on a computer', () => {
  test.use({ hasTouch: false, isMobile: false });

  test('the mouse drags rows and tabs as a finger does', async ({ page }) => {
    await page.goto('/gallery?group=swipes');
    await row(page, '消息1').waitFor();
    const drag = async (name: string, from: number, to: number) => {
      const [, y] = await middleOf(page, name);
      await page.mouse.move(from, y);
      await page.mouse.down();
      // Ten steps send intermediate moves, here one every 7 pixels between 200 and 130, as a real
      // drag does. A single jump would give the page no movement to follow.
      await page.mouse.move(to, y, { steps: 10 });
      await page.mouse.up();
    };

    await drag('消息2', 200, 130);
    await expect(deletion(page, '消息2')).toBeInViewport({ ratio: 1 });
    // Releasing the mouse on the row it was pressed on can cause a click, which must not open the
    // message.
    await expect(page.getByText('打开消息2')).toHaveCount(0);
    await page.getByRole('tab', { name: '骑行' }).click();
    await expect(row(page, '骑行3')).toBeInViewport({ ratio: 1 });
    await drag('骑行3', 60, 340);
    await expect(page.getByRole('tab', { name: '徒步' })).toHaveAttribute('aria-selected', 'true');
    await expect(row(page, '徒步3')).toBeInViewport({ ratio: 1 });
  });
});

test('a countdown runs while it is visible, and reports its end once', async ({ page }) => {
  // Must come before `goto`, so that the page starts with the replaced timers.
  await page.clock.install({ time: 0 });
  await page.goto('/gallery?group=figures');
  const timer = page.getByRole('timer').last();
  await timer.waitFor();
  // Jumps to one hour after the start and stops there. From now on time passes only through
  // `runFor`.
  await page.clock.pauseAt(3_600_000);
  await page.getByRole('button', { name: '重新开始' }).last().click();
  await expect(timer).toHaveText('00 时 00 分 05 秒');
  await page.clock.runFor(1000);
  await expect(timer).toHaveText('00 时 00 分 04 秒');

  await showPage(page, false);
  // Ten seconds are more than the four that are left, yet a hidden page must neither count on nor
  // report the end.
  await page.clock.runFor(10_000);
  await expect(timer).toHaveText('00 时 00 分 04 秒');
  await expect(page.getByText('时间到了')).toHaveCount(0);
  await showPage(page, true);
  // Effects run in the next frame, which needs this clock.
  await page.clock.runFor(100);
  await expect(timer).toHaveText('00 时 00 分 00 秒');
  await expect(page.getByText('时间到了')).toHaveCount(1);
});

function showPage(page: Page, isShown: boolean): Promise<void> {
  return page.evaluate(
    (state) => {
      // The property on the document itself covers the inherited one. It must be configurable, or
      // the second call could not define it again. The browser sends no event for this, so the
      // next line does.
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    },
    isShown ? 'visible' : 'hidden',
  );
}
