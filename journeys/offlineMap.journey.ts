import { expect, test } from './gallery.ts';

test.use({ deviceScaleFactor: 1, expectedErrors: /ERR_FAILED|ERR_INTERNET/ });

test('the map of a whole city stays on the phone, and opens there without a network', async ({
  page,
}) => {
  await page.goto('/gallery?group=map');
  await page.getByRole('button', { name: '存下这座城市' }).click();
  const download = page.waitForEvent('requestfinished', {
    predicate: (request) => request.url().endsWith('/330100.pmtiles'),
    timeout: 45_000, // the sandbox draws the whole city first
  });
  await page.getByRole('button', { name: '允许一次' }).click();
  await download;

  const openMaps = () => page.goto('/offline_map_manager_page');
  const city = page.getByRole('listitem').filter({ hasText: '杭州' });
  await expect(async () => {
    await openMaps();
    await expect(city).toContainText(' MB', { timeout: 1000 });
  }).toPass();

  await page.route('**/map/tiles/**', (route) => route.abort());
  await page.goto('/gallery?group=map');
  const trouble = page.getByRole('button', { name: /地图没有打开/ });
  await expect(page.locator('[aria-busy="false"]:has(canvas)')).toBeVisible();
  await expect(trouble).toHaveCount(0);

  await openMaps();
  await city.getByRole('button', { name: '删除' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('还没有离线地图')).toBeVisible();
});
