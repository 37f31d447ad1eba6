import type { Page } from '@playwright/test';
import { drawLegs } from '../sandbox/walker/madeWalk.ts';
import { expect, test } from './journey.ts';
import { logIn, member, showTab } from './steps.ts';
import { carryAlong } from './walk.ts';

test.use({ deviceScaleFactor: 1, permissions: ['geolocation'] });

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const figures = (page: Page) => page.getByLabel('运动数据');

async function useFirstRoute(page: Page) {
  await page.getByRole('article').first().getByRole('button').click();
  await button(page, '使用').click();
  // Its map would come over mobile data.
  await button(page, '关闭').click();
}

test('somebody records a walk, pauses, reloads the page, goes on and ends it', async ({ page }) => {
  test.slow();
  await logIn(page, member);
  await carryAlong(page, { line: drawLegs([120.14, 30.2489], [[40, 3000]]), speed: 4 });
  await showTab(page, '路线');
  await expect(button(page, 'GO!')).toBeHidden();
  await useFirstRoute(page);
  await button(page, 'GO!').click();
  await expect(figures(page)).toContainText(/\d\d\.\d\d米|0\.\d\d公里/);
  await expect(page.getByRole('navigation')).toBeHidden();
  await page.goBack();
  await expect(page.getByText('正在记录运动，暂停后可以结束')).toBeVisible();
  await expect(figures(page)).toContainText(/0\.[1-9]\d公里/, { timeout: 60_000 });

  await page.reload();
  await button(page, 'GO!').click();
  await button(page, '继续运动').click();
  await expect(figures(page)).toContainText(/0\.[1-9]\d公里/);
  await button(page, '暂停').click();
  await button(page, '继续').click();
  await button(page, '暂停').click();
  await button(page, '结束').click();
  await button(page, '确定结束').click();
  await expect(figures(page)).toBeHidden();
});
