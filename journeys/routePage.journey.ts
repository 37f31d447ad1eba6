/*
 * Drives the page of a route on a touch device with a fixed position: its panel, the markers on
 * its map, the cards they open, and its album. Browser history matters throughout, since going
 * back closes a card or the album before it leaves the route. The last group makes single calls
 * answer with status 500 and then lets them through again, to see how the page recovers.
 */
import type { Page } from '@playwright/test';
import { newFinger } from './finger.ts';
import { expect, test } from './journey.ts';
import { takePhoto } from './media.ts';
import { logIn, member, showTab, touch } from './steps.ts';
import { takeRoute } from './walk.ts';

test.use({
  hasTouch: true,
  permissions: ['geolocation', 'accelerometer', 'gyroscope'],
  geolocation: { latitude: 30.2489, longitude: 120.14 },
});

const panel = (page: Page) => page.getByRole('region', { name: '路线介绍' });
const marker = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const cardOf = (page: Page, name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name }) });

/** By its attribute, since the description has a button with the same name. */
const expand = (page: Page) => panel(page).locator('button[aria-controls]').click();

test('a marker opens its card, a swipe shows the next one, and back returns to the panel', async ({
  page,
}) => {
  await logIn(page, member);
  await showTab(page, '路线');
  await touch(page.getByRole('article').filter({ hasText: '宝石山' }).getByText(/^长度/));
  await marker(page, '蛤蟆峰').click();
  // At least nine tenths of the card must be visible, so a card that is only peeking in from the
  // side doesn't count.
  await expect(cardOf(page, '蛤蟆峰')).toBeInViewport({ ratio: 0.9 });
  await expect(panel(page)).toBeHidden();

  const finger = await newFinger(page);
  // Moves 280 pixels to the left at a constant height, so the gesture is purely horizontal. The
  // selected marker has to change together with the card.
  await finger.drag([320, 560], [40, 560]);
  await expect(cardOf(page, '黄龙洞')).toBeInViewport({ ratio: 0.9 });
  await expect(marker(page, '黄龙洞')).toHaveAttribute('aria-pressed', 'true');
  await expect(marker(page, '蛤蟆峰')).toHaveAttribute('aria-pressed', 'false');

  await page.goBack();
  await expect(panel(page)).toBeVisible();
  // After the reload the panel must come back from the address alone, and one step back must still
  // leave the route. So neither the card nor the reload may leave an extra entry in the history.
  await page.reload();
  await expect(panel(page).getByRole('heading', { name: '宝石山看日出' })).toBeVisible();
  await page.goBack();
  // Accepts the address with the tab's number as well as a bare one that ends in a slash.
  await expect(page).toHaveURL(/tabIndex=1|\/$/);
});

test('a person chooses between routes, and uses the second one', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/route_detail_page?showList=true');
  const card = (title: string) => page.getByRole('article').filter({ hasText: title });
  await card('宝石山看日出').getByRole('button').click();
  await expect(marker(page, '蛤蟆峰')).toBeVisible();
  await page.getByRole('button', { name: '关闭' }).click();

  await card('九溪十八涧').getByRole('button').click();
  await expect(marker(page, '林海亭')).toBeVisible();
  // The first route's markers must be gone, or the map would mix the points of both routes.
  await expect(marker(page, '蛤蟆峰')).toHaveCount(0);
  await expect(page).toHaveURL(/routeId=jiuxi/);

  await takeRoute(page);
  await expect(page.getByRole('navigation')).toBeVisible();
});

test('the page of a route counts new photos of the album', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/route_detail_page?routeId=baoshi');
  const album = page.getByRole('button', { name: '影集' });
  // The text is compared as a whole, so this also waits for the number to load. One upload must
  // turn 33 into 34 without a reload.
  await expect(album).toHaveText('33');
  await album.click();
  const chooser = page.waitForEvent('filechooser');
  const upload = page.getByRole('button', { name: '上传图片' });
  await upload.click();
  await (await chooser).setFiles(await takePhoto(page, 64, 48));
  // Until the photo is in the album, the page stays open.
  await expect(upload).toHaveAttribute('aria-busy', 'false');
  await page.goBack();
  await expect(album).toHaveText('34');
});

test.describe('when something fails', () => {
  // The browser logs each answer with status 500 as an error. The setting is limited to this
  // group, so the tests above don't expect such errors.
  test.use({ expectedErrors: /status of 500/ });

  test('a route that was taken up without its points gets them with the network', async ({
    page,
  }) => {
    await logIn(page, member);
    // Registered before the page opens, so that the very first request for the points fails.
    await page.route('**/ListRoutePoints', (route) => route.fulfill({ status: 500 }));
    await page.goto('/route_detail_page?routeId=jiuxi');
    await takeRoute(page);
    await expect(marker(page, '林海亭')).toHaveCount(0);
    await page.unroute('**/ListRoutePoints');
    // The browser itself never lost its connection and wouldn't fire this event. The test sends it
    // by hand, after the call can succeed again.
    await page.evaluate(() => window.dispatchEvent(new Event('online')));
    await expect(marker(page, '林海亭')).toBeVisible();
  });

  test('reports that fail to load aren’t shown as an empty list', async ({ page }) => {
    await logIn(page, member);
    await page.route('**/ListIntelligence', (route) => route.fulfill({ status: 500 }));
    await page.goto('/route_detail_page?routeId=baoshi');
    await expand(page);
    await expect(panel(page).getByText('页面加载失败')).toBeVisible();
    // Checked after the error message is visible. Before that, the text for an empty list could be
    // missing merely because no answer had come yet.
    await expect(panel(page).getByText('还没有情报')).toBeHidden();

    await page.unroute('**/ListIntelligence');
    await panel(page).getByRole('button', { name: '刷新' }).click();
    await expect(panel(page).getByText('路灯到六点就关')).toBeVisible();
    await expect(panel(page).getByRole('tab', { name: '路线情报·2' })).toBeVisible();
  });
});
