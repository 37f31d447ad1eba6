/*
 * Opens a second map above the first and counts canvases and blob pictures: the covered page shows
 * a picture in place of its canvas, and gets a canvas back on return.
 */
import { expect, test } from './gallery.ts';

test('of several pages with maps, only the top one draws its map', async ({ page }) => {
  await page.goto('/gallery?group=map');
  const canvases = page.locator('canvas');
  const pictures = page.locator('img[src^="blob:"]');
  const another = page.getByRole('button', { name: '还有一张地图' });
  const drawn = page.locator('[aria-busy="false"]:has(canvas)');
  await drawn.waitFor();
  await another.click();
  await expect(pictures).toHaveCount(1);
  await expect(canvases).toHaveCount(1);

  await page.goBack();
  await expect(pictures).toHaveCount(0);
  await expect(canvases).toHaveCount(1);
  await expect(page.getByLabel('集合点').first()).toBeVisible();
});
