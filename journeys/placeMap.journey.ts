/*
 * Opens the meeting point of one campaign, first on a phone that draws the map and then on one
 * that can't. In both cases the address leads to the link for a map app, so that way mustn't
 * depend on the map.
 */
import { expect, test } from './journey.ts';
import { logIn, member } from './steps.ts';

test('a person looks up a meeting point, and opens the way in a map app', async ({
  page,
  context,
}) => {
  // The map app is replaced by a plain answer, so the test needs only the address that was opened.
  await context.route('https://uri.amap.com/**', (route) => route.fulfill({ body: 'a map app' }));
  await logIn(page, member);
  const loaded: string[] = [];
  page.on('request', (request) => loaded.push(request.url()));
  await page.goto('/post_detail?postId=longjing');
  const address = page.getByRole('button', { name: '龙井村口' });
  await address.waitFor();
  // The listener was there before the page loaded, so this proves that nothing of the map is
  // fetched until the address is tapped.
  expect(loaded.filter((url) => /\/map\/|mapEngine/.test(url))).toEqual([]);

  await address.click();
  const sheet = page.getByRole('dialog', { name: '活动地址' });
  await expect(sheet.getByRole('img', { name: '地点' })).toBeVisible();
  await sheet.getByRole('button', { name: /龙井村口.*杭州市西湖区龙井路 1 号/ }).click();

  const mapApp = page.getByRole('link', { name: '高德地图' });
  const [opened] = await Promise.all([page.waitForEvent('popup'), mapApp.click()]);
  const { searchParams } = new URL(opened.url());
  expect(searchParams.get('name')).toBe('龙井村口');
  // The longitude comes first, with six decimals: 120.1147 becomes 120.114700.
  expect(searchParams.get('position')).toBe('120.114700,30.226300');
  await expect(mapApp).toBeVisible();
});

test('a phone that can’t draw maps still shows the address, and opens map apps', async ({
  page,
}) => {
  await page.addInitScript(() => {
    // Without a drawing context the map can't start. The script runs before the page's own, so no
    // canvas escapes it.
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  await logIn(page, member);
  await page.goto('/post_detail?postId=longjing');
  await page.getByRole('button', { name: '龙井村口' }).click();
  await expect(page.getByRole('button', { name: /地图没有打开/ })).toBeVisible();
  await page.getByRole('button', { name: /杭州市西湖区龙井路 1 号/ }).click();
  await expect(page.getByRole('link', { name: '高德地图' })).toBeVisible();
});
