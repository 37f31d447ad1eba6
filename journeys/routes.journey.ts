/*
 * Drives the route list of the app in a browser: searching it, using a route and giving it up, and
 * loading it once the network is back. The tests enter through the shared steps, with `logIn`
 * first and `showTab` second, and then work on the locators defined at the top. Two of them change
 * the account on the same phone to see that nothing of the member is left for the organiser.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { codeField, logIn, logOut, member, openCodePage, organiser, showTab } from './steps.ts';
import { takeRoute } from './walk.ts';

// The first test reads a distance such as 距你 1.25km on a card, which needs a position. These
// settings supply a fixed one without a prompt.
test.use({
  permissions: ['geolocation', 'accelerometer', 'gyroscope'],
  geolocation: { latitude: 30.2489, longitude: 120.14 },
});

const cards = (page: Page) => page.getByRole('article');
const searchBox = (page: Page) => page.getByRole('textbox', { name: '搜索路线' });
const category = (page: Page, name: string) => page.getByRole('tab', { name });

async function search(page: Page, keyword: string) {
  await searchBox(page).fill(keyword);
  await searchBox(page).press('Enter');
}

test('a person searches routes by category and by word, and returns to the results', async ({
  page,
}) => {
  await logIn(page, member);
  await showTab(page, '路线');
  await expect(cards(page).first()).toContainText(/距你 \d+\.\d\dkm/);

  await search(page, '西湖');
  const found = cards(page).filter({ hasText: '西湖群山大环线' });
  await expect(found).toBeVisible();
  await category(page, '城市漫步').click();
  await expect(cards(page).filter({ hasText: '西湖东岸夜走' })).toBeVisible();
  // An absence also holds while a list is still empty, so it is checked after the expected card
  // has arrived.
  await expect(cards(page).filter({ hasText: '湖州衣裳街' })).toHaveCount(0);

  await page.getByRole('button', { name: '清除' }).click();
  // Playwright matches a part of a name unless `exact` is set, so a button with a longer name that
  // contains 西湖 could match as well.
  await page.getByRole('button', { name: '西湖', exact: true }).click();
  await category(page, '徒步').click();
  await found.getByRole('button').click();
  await expect(page).toHaveURL(/route_detail_page\?routeId=/);
  await page.goBack();
  await expect(found).toBeVisible();
  await expect(searchBox(page)).toHaveValue('西湖');

  // Back closes the list first.
  await page.goBack();
  await expect(page.getByRole('button', { name: '展开' })).toBeVisible();
  await logOut(page);
  await openCodePage(page, organiser);
  await codeField(page).fill('1234');
  await showTab(page, '路线');
  // The member searched for 西湖 on this phone. The organiser must get the hint of an empty history
  // instead.
  await searchBox(page).click();
  await expect(page.getByText('搜过的词会留在这里')).toBeVisible();
});

test('the used route stays on the map until the person stops it or logs out', async ({ page }) => {
  test.slow();
  const used = page.getByText('正在使用');
  const takeFirstRoute = async () => {
    await cards(page).first().getByRole('button').click();
    await takeRoute(page);
  };

  await logIn(page, member);
  await showTab(page, '路线');
  await takeFirstRoute();
  await expect(page.getByText(/^全程/)).toBeVisible();
  await expect(cards(page).first()).toContainText('使用中');
  await page.getByRole('button', { name: '不再使用这条路线' }).click();
  await expect(used).toBeHidden();
  await expect(page.getByText(/^全程/)).toBeHidden();

  await takeFirstRoute();
  await logOut(page);
  await openCodePage(page, organiser);
  await codeField(page).fill('1234');
  await showTab(page, '路线');
  // `toBeHidden` also passes when nothing has loaded yet, so the cards must be there before the
  // next check means anything.
  await expect(cards(page).first()).toBeVisible();
  await expect(used).toBeHidden();
});

test.describe('without a network', () => {
  test.use({ expectedErrors: /ERR_INTERNET_DISCONNECTED|ERR_FAILED/ });

  test('the routes load automatically when it is back', async ({ page, context }) => {
    await logIn(page, member);
    // Set after the log-in and limited to the route calls, so the rest of the app keeps working.
    await page.route('**/ov.peltra.route.v1.*/**', (route) => route.abort());
    await showTab(page, '路线');
    await expect(page.getByRole('heading', { name: '网络连接失败' })).toBeVisible();
    await page.unroute('**/ov.peltra.route.v1.*/**');
    // Removing the handler tells the page nothing. Going offline and online again makes the
    // browser report the return of the network, and the list must then load without a tap.
    await context.setOffline(true);
    await context.setOffline(false);
    await expect(cards(page).first()).toBeVisible();
    await expect(category(page, '徒步')).toBeVisible();
  });
});
