/*
 * Tries to download one city's map twice, first with a transfer that breaks off and then with a
 * working one. Both attempts start from planted leftovers, and the failed one must end with an
 * empty folder. The kept map then has to open while requests for tiles are aborted, and deleting
 * it leads back to the empty list.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './gallery.ts';
import { drawMapsFor, misbehave } from './steps.ts';

test.use({ expectedErrors: /ERR_FAILED|ERR_INTERNET|ERR_CONTENT_LENGTH/ });

test('the map of a city can be downloaded, and works without a network', async ({ page }) => {
  const keepCity = async (result: string) => {
    await page.goto('/gallery?group=map');
    // This needs the page opened first, because the browser's file storage belongs to the origin
    // of the loaded page.
    await leaveHalfMap(page);
    await page.getByRole('button', { name: '存下这座城市' }).click();
    await page.getByRole('button', { name: '允许一次' }).click();
    await expect(page.getByText(result)).toBeVisible();
  };
  const openMaps = () => page.goto('/offline_map_manager_page');

  await drawMapsFor('杭州');
  await misbehave(page, { method: 'map/cities', breaksOff: true });
  await keepCity('离线地图没有下载下来');
  await openMaps();
  await expect(page.getByText('还没有离线地图')).toBeVisible();
  // The planted file of the other city must be gone too, not just what the broken transfer left.
  expect(await listFiles(page)).toEqual([]);
  await misbehave(page, null);
  await keepCity('离线地图下载好了');
  await openMaps();
  const city = page.getByRole('listitem').filter({ hasText: '杭州' });
  await expect(city).toContainText(' MB');

  await page.route('**/map/tiles/**', (route) => route.abort());
  await page.goto('/gallery?group=map');
  const trouble = page.getByRole('button', { name: /地图没有打开/ });
  // Waiting for the finished canvas comes first, since a count of zero troubles would also hold
  // while the map is still loading.
  await expect(page.locator('[aria-busy="false"]:has(canvas)')).toBeVisible();
  await expect(trouble).toHaveCount(0);

  await openMaps();
  await city.getByRole('button', { name: '删除' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('还没有离线地图')).toBeVisible();
});

/** What a phone leaves that ends the browser during a download. */
const leaveHalfMap = (page: Page) =>
  page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    const folder = await root.getDirectoryHandle('city-maps', { create: true });
    await folder.getFileHandle('330200 宁波.pmtiles', { create: true });
    const file = await folder.getFileHandle('330100 杭州.pmtiles', { create: true });
    // A writable stream commits its data on close. This one stays open, as when the browser ends
    // midway.
    await (await file.createWritable()).write('half');
  });

const listFiles = (page: Page) =>
  page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    const names: string[] = [];
    for await (const name of (await root.getDirectoryHandle('city-maps')).keys()) names.push(name);
    return names;
  });
