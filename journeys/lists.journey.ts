import type { Page } from '@playwright/test';
import { expect, test } from './gallery.ts';

/** A finger on the middle of the screen. */
async function drag(
  page: Page,
  from: number,
  to: number,
  beforeLetGo?: () => Promise<unknown>,
): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: y === undefined ? [] : [{ x: 190, y }],
    });
  await touch('touchStart', from);
  for (let step = 1; step <= 10; step++) await touch('touchMove', from + ((to - from) * step) / 10);
  await beforeLetGo?.();
  await touch('touchEnd');
  await browser.detach();
}

test('a list is pulled down for what is new, and loads on to its end', async ({ page }) => {
  await page.goto('/gallery?group=lists');
  const trips = page.getByRole('listitem');
  await expect(trips.first()).toContainText('4人参加');

  await drag(page, 300, 550);
  await expect(trips.first()).toContainText('5人参加');

  await page.mouse.move(190, 400);
  const retry = page.getByRole('button', { name: '加载失败，点击重试' });
  await expect(async () => {
    await page.mouse.wheel(0, 2000);
    await expect(retry).toBeInViewport({ timeout: 100 });
  }).toPass();
  await expect(trips.last()).toContainText(/^12\. /);

  await retry.click();
  await expect(async () => {
    await page.mouse.wheel(0, 2000);
    await expect(page.getByAltText('没有更多了')).toBeInViewport({ timeout: 100 });
  }).toPass();
  await expect(trips.last()).toContainText(/^40\. /);
});

test('a page pulled while it loads goes back when it is let go', async ({ page }) => {
  await page.goto('/gallery?group=lists');
  const tab = page.getByRole('tab', { name: '单选' });
  const place = await tab.boundingBox();
  await tab.click();
  await drag(page, 500, 600, () => page.getByRole('button', { name: /^1\. / }).waitFor());
  await expect.poll(() => tab.boundingBox()).toEqual(place);
});

test('a first page that fails can be tried again; no items are no failure', async ({ page }) => {
  await page.goto('/gallery?group=lists');
  await page.getByRole('tab', { name: '失败' }).click();
  await page.getByRole('button', { name: '刷新' }).click();
  await expect(page.getByRole('listitem')).toHaveCount(3);

  await page.getByRole('tab', { name: '没有' }).click();
  await expect(page.getByRole('heading', { name: '暂无数据' })).toBeInViewport();
  await expect(page.getByRole('button', { name: '刷新' })).toHaveCount(0);
});

test('a long list draws what is in view, and is found again where it was left', async ({
  page,
}) => {
  await page.goto('/gallery?group=longList');
  const scroller = page.getByRole('main');
  await scroller.evaluate((main) => main.scrollTo(0, 70_000));
  const trip = page.getByRole('button', { name: /^533\. / });
  await expect(trip).toBeInViewport();
  expect(await page.getByRole('listitem').count()).toBeLessThan(20);

  const place = await trip.boundingBox();
  await trip.click();
  await expect(page.getByRole('heading', { name: 'texts' })).toBeVisible();
  await page.goBack();
  await expect(trip).toBeInViewport();
  expect(await trip.boundingBox()).toEqual(place);
});
