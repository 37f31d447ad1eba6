/*
 * Walks through a gallery page with a route map: a tap reveals the markers, a marker is selected,
 * and a report opens and closes again. The selection has to survive both the drag and the way back
 * from the report, so the steps build on each other.
 */
import { expect, test } from './gallery.ts';

test('a person taps a route on the map, reads a report, and goes back', async ({ page }) => {
  await page.goto('/gallery?group=routeMap');
  const map = page.locator('[aria-busy="false"]:has(canvas)');
  const place = page.getByRole('button', { name: '林海亭', exact: true });
  const photos = page.getByRole('button', { name: /^照片/ });
  // The route's line loads later, and until then a tap on the map does nothing.
  await expect(async () => {
    // Taps only while the marker is hidden, so that a retry doesn't tap the map again once the
    // marker has appeared.
    if (await place.isHidden()) await map.click();
    await expect(place).toBeVisible({ timeout: 1000 });
  }).toPass();
  await expect(page.getByText(/^全程/)).toBeVisible();

  await place.click();
  await expect(place).toHaveAttribute('aria-pressed', 'true');

  // A drag that starts on a marker moves the map and isn't a tap.
  const { x, y, width, height } = (await place.boundingBox()) ?? {
    x: 0,
    y: 0,
    width: 0,
    height: 0,
  };
  await page.mouse.move(x + width / 2, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2 + 20, y + height / 2 + 20, { steps: 4 });
  await page.mouse.move(x + width / 2 + 40, y + height / 2 + 20, { steps: 4 });
  await page.mouse.up();
  // The pointer moved 40 pixels to the right in total. Asking for more than 30 proves that the map
  // followed without demanding an exact distance.
  await expect.poll(async () => (await place.boundingBox())?.x).toBeGreaterThan(x + 30);
  await expect(place).toHaveAttribute('aria-pressed', 'true');

  await photos.first().click();
  await expect(page.getByRole('dialog', { name: /的情报$/ })).toBeVisible();
  await page.goBack();
  await expect(place).toHaveAttribute('aria-pressed', 'true');

  await page.getByRole('button', { name: '附近的路线' }).click();
  await expect(place).toBeHidden();
  await expect(photos).toHaveCount(0);
});
