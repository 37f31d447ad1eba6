/*
 * Drives the gallery's lists in a browser: a refresh by pulling, pages that load while scrolling,
 * a failed and an empty first page, and a long list that draws a small part of its rows. The tests
 * open their own gallery address and share no state. Pulls go through the finger helper, while
 * scrolling uses the mouse wheel or a direct scroll. Where loading or animation decides the
 * moment, the expectations retry until they hold.
 */
import { newFinger } from './finger.ts';
import { expect, test } from './gallery.ts';

test('a list refreshes when it is pulled down, and loads pages until its end', async ({ page }) => {
  await page.goto('/gallery?group=lists');
  const trips = page.getByRole('listitem');
  await expect(trips.first()).toContainText('4人参加');

  const finger = await newFinger(page);
  await finger.drag([190, 300], [190, 550]);
  await expect(trips.first()).toContainText('5人参加');

  // Wheel events go to what lies under the mouse, so it has to be over the list before the first
  // turn.
  await page.mouse.move(190, 400);
  const retry = page.getByRole('button', { name: '加载失败，点击重试' });
  // The whole block repeats, because a loaded page makes the list longer and one turn of 2000 px
  // may not reach the new end. The limit of 100 ms keeps a vain look short, so that the next turn
  // follows soon.
  await expect(async () => {
    await page.mouse.wheel(0, 2000);
    await expect(retry).toBeInViewport({ timeout: 100 });
  }).toPass();
  // The failed load leaves the rows before it in place: the last one is still number 12.
  await expect(trips.last()).toContainText(/^12\. /);

  await retry.click();
  await expect(async () => {
    await page.mouse.wheel(0, 2000);
    await expect(page.getByAltText('没有更多了')).toBeInViewport({ timeout: 100 });
  }).toPass();
  await expect(trips.last()).toContainText(/^40\. /);
});

test('a page that is pulled while it loads goes back when it is released', async ({ page }) => {
  await page.goto('/gallery?group=lists');
  const tab = page.getByRole('tab', { name: '单选' });
  const place = await tab.boundingBox();
  const finger = await newFinger(page);
  await tab.click();
  const loaded = () => page.getByRole('button', { name: /^1\. / }).waitFor();
  await finger.drag([190, 500], [190, 600], loaded);
  // Compares with the box from before the pull, so an offset that remains after the release fails
  // the test.
  await expect.poll(() => tab.boundingBox()).toEqual(place);
});

test('a first page that fails can be retried, and an empty one is not a failure', async ({
  page,
}) => {
  await page.goto('/gallery?group=lists');
  await page.getByRole('tab', { name: '失败' }).click();
  await page.getByRole('button', { name: '刷新' }).click();
  await expect(page.getByRole('listitem')).toHaveCount(3);

  await page.getByRole('tab', { name: '没有' }).click();
  await expect(page.getByRole('heading', { name: '暂无数据' })).toBeInViewport();
  // The heading alone would not rule out a retry button next to it.
  await expect(page.getByRole('button', { name: '刷新' })).toHaveCount(0);
});

test('a long list draws only visible rows, and keeps its place', async ({ page }) => {
  await page.goto('/gallery?group=longList');
  const scroller = page.getByRole('main');
  await scroller.evaluate((main) => main.scrollTo(0, 70_000));
  const trip = page.getByRole('button', { name: /^533\. / });
  await expect(trip).toBeInViewport();
  // Visible rows come first, and rows around them when the phone is idle. After that nothing moves.
  const countRows = () => page.getByRole('listitem').count();
  // The lower limit polls while rows are still being added; the upper one is then read once.
  // Together they accept 11 to 19 rows.
  await expect.poll(countRows).toBeGreaterThan(10);
  expect(await countRows()).toBeLessThan(20);

  expect(await trip.evaluate(takesTapWhileScrolling)).toBe(true);

  await trip.hover(); // waits until the row stands still
  const place = await trip.boundingBox();
  await trip.click();
  await expect(page.getByRole('heading', { name: 'texts' })).toBeVisible();
  await page.goBack();
  await expect(trip).toBeInViewport();
  // The page below returns to its place while the other one closes.
  await expect.poll(() => trip.boundingBox()).toEqual(place);
});

/**
 * Runs inside the page, so it can use nothing but its argument and browser globals. It scrolls a
 * little and asks which element is hit 20 px inside the row's corner. The answer is false if
 * something covers the row or if the row takes no pointer events at that moment.
 */
async function takesTapWhileScrolling(row: Element): Promise<boolean> {
  row.closest('main')?.scrollBy(0, 10);
  // Scroll events are sent at the start of a frame, so the second frame leaves room for what the
  // page changes in response.
  for (let frame = 0; frame < 2; frame += 1) await new Promise(requestAnimationFrame);
  const { x, y } = row.getBoundingClientRect();
  return row.contains(document.elementFromPoint(x + 20, y + 20));
}
