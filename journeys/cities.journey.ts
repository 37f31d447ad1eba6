/*
 * Covers three ways to a city: the position is allowed beforehand, refused, or allowed when the
 * app asks. Each test logs in and reads the outcome from the same chip, whose text is either a
 * city or the request to get the position. The tests differ in the permissions and coordinates
 * that the browser context has.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member } from './steps.ts';

const cityChip = (page: Page) => page.getByRole('button', { name: /^城市 / });
const section = (page: Page, name: string) => page.getByRole('region', { name, exact: true });

test.describe('with a position', () => {
  test.use({
    permissions: ['geolocation', 'accelerometer', 'gyroscope'],
    geolocation: { latitude: 30.2489, longitude: 120.2052 },
  });

  test('finds the campaigns of the city around, and chooses another by its letter', async ({
    page,
  }) => {
    await logIn(page, member);
    await expect(cityChip(page)).toHaveText('杭州');

    await cityChip(page).click();
    await expect(section(page, '当前定位').getByRole('button', { name: '杭州' })).toBeVisible();
    const letters = page.getByRole('navigation', { name: '字母索引' });
    await letters.getByRole('button', { name: 'S', exact: true }).click();
    const suzhou = section(page, 'S').getByRole('button', { name: '苏州' });
    // Checked before the click, since a click scrolls to its target by itself and would hide that
    // the letter had no effect.
    await expect(suzhou).toBeInViewport();
    await suzhou.click();
    await expect(cityChip(page)).toHaveText('苏州');
  });
});

test('a person who refuses the position chooses a city by hand', async ({ page }) => {
  await logIn(page, member);
  await expect(cityChip(page)).toHaveText('点此获取位置');

  await cityChip(page).click();
  await page.getByRole('button', { name: '关闭' }).click();
  await expect(section(page, '当前定位')).toContainText('未知地区');
  await section(page, '热门城市').getByRole('button', { name: '湖州' }).click();
  await expect(cityChip(page)).toHaveText('湖州');
});

test('a person allows the position when the app asks for it', async ({ page, context }) => {
  await logIn(page, member);
  await expect(cityChip(page)).toHaveText('点此获取位置');
  // Coordinates alone change nothing: the page can't read them until the permission is granted
  // below.
  await context.setGeolocation({ latitude: 30.8925, longitude: 120.0857 });

  await cityChip(page).click();
  const allow = page.getByRole('button', { name: '立即开启' });
  await allow.waitFor();
  // The grant has to come before the tap, after which the app needs the position.
  await context.grantPermissions(['geolocation']);
  await allow.click();
  await expect(cityChip(page)).toHaveText('湖州');
});
