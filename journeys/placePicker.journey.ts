/*
 * Picks a meeting point in two ways, by a search and by dragging the map, and reads the result
 * from the status text after each confirmation.
 */
import { newFinger } from './finger.ts';
import { expect, test } from './gallery.ts';

test('an organiser finds a meeting point by its name, and another one by moving the map', async ({
  page,
}) => {
  await page.goto('/gallery?group=places');
  const open = page.getByRole('button', { name: '集合地点' });
  const confirm = page.getByRole('button', { name: '确定' });
  // The digits of the coordinates tell the result from other status texts.
  const picked = page.getByRole('status').filter({ hasText: /\d/ });
  const nearby = page.getByRole('list', { name: '附近地点' }).getByRole('button');
  const selected = nearby.and(page.locator('[aria-pressed="true"]'));

  await open.click();
  await page.getByRole('textbox', { name: '搜索地点' }).fill('龙井村口');
  await page.getByRole('list', { name: '搜索结果' }).getByRole('button').first().click();
  await confirm.click();
  await expect(picked).toHaveText('龙井村口 30.2263 120.1147');

  await open.click();
  await nearby.nth(1).click();
  await expect(selected).toHaveCount(1);
  // The second place is selected on purpose: after the drag, the first one of a new list must be
  // selected instead.
  const before = await selected.textContent();
  const finger = await newFinger(page);
  const sheet = page.getByRole('dialog');
  // The drag is repeated until the list has changed.
  await expect(async () => {
    await finger.drag([120, 330], [180, 480]);
    expect(await nearby.first().textContent()).not.toBe(before);
    await expect(nearby.first()).toHaveAttribute('aria-pressed', 'true', { timeout: 1000 });
  }).toPass();
  // The finger moved 150 pixels down, which must move the map and not close the sheet.
  await expect(sheet).toBeVisible();
  await confirm.click();
  await expect(sheet).toHaveCount(0);
  await expect(picked).not.toContainText('龙井村口');
});
