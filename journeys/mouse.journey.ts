/*
 * Checks in a wide window without touch that the mouse can drag what a finger would: a strip of
 * tabs, a page to refresh, a list between tabs and a sheet to close. One helper presses, moves and
 * releases. After the drags, the test also makes sure that the release didn't count as a click.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member } from './steps.ts';

test.use({ viewport: { width: 1280, height: 800 }, hasTouch: false, isMobile: false });

/**
 * Takes distances in pixels, where a negative right means left. The hover puts the mouse on the
 * element's centre, which is also the point that the movement is counted from.
 */
async function drag(page: Page, what: Locator, right: number, down: number): Promise<void> {
  // Also waits until the element stands still, such as a sheet that opens.
  await what.hover();
  const box = await what.boundingBox();
  if (!box) throw new Error('nothing to drag');
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.down();
  // Twelve small moves give the page a movement to follow; a single jump would be one event.
  await page.mouse.move(x + right, y + down, { steps: 12 });
  await page.mouse.up();
}

test('on a computer the mouse drags strips, pages, lists and sheets', async ({ page }) => {
  await logIn(page, member);
  const cards = page.getByRole('article');
  await expect(cards.first()).toBeVisible();

  const tab = page.getByRole('tab', { name: '露营' });
  const { x = 0 } = (await tab.boundingBox()) ?? {};
  await drag(page, tab, -150, 0);
  // The strip must follow for more than 100 of the 150 px, and the tab under the mouse must stay
  // unselected.
  await expect.poll(async () => (await tab.boundingBox())?.x).toBeLessThan(x - 100);
  await expect(tab).toHaveAttribute('aria-selected', 'false');

  // Listens before the drag, because the request may go out before the drag returns.
  const isAskedAnew = page.waitForRequest(/ListRecommendedUsers/);
  await drag(page, cards.first(), 0, 300);
  await isAskedAnew;
  await expect(page).not.toHaveURL(/post_detail/);

  await page.goto('/search?cityCode=330100');
  await page.getByRole('textbox', { name: '搜索' }).fill('山');
  await page.keyboard.press('Enter');
  const clubs = page.getByRole('tabpanel', { name: '俱乐部' });
  // Starts on a club's button: the drag has to change the tab without opening that club.
  await drag(page, clubs.getByRole('button', { name: '山野户外' }), -250, 0);
  await expect(page.getByRole('tab', { name: '活动' })).toHaveAttribute('aria-selected', 'true');
  await expect(page).toHaveURL(/search/);

  await page.goto('/post_detail?postId=free-places');
  await page.getByRole('button', { name: '自动退' }).click();
  const sheet = page.getByRole('dialog');
  await drag(page, sheet.getByRole('heading'), 0, 300);
  await expect(sheet).toHaveCount(0);
});
