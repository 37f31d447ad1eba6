/*
 * Checks which club an organiser acts for, both on the page and in the header that calls to the
 * server carry. The choice has to survive a reload, and must not pass to the next person who logs
 * in on the same phone. A last test makes sure that a notice about an ending edition doesn't
 * return after it was closed.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import {
  codeField,
  conversations,
  logIn,
  logOut,
  member,
  openCodePage,
  organiser,
  showTab,
} from './steps.ts';

const clubOwner = '13800000003';
const ownClub = (page: Page) => page.getByRole('region', { name: '我的俱乐部' });
const cardOf = (page: Page, club: string) =>
  page.getByRole('listitem').filter({ has: page.getByRole('heading', { name: club }) });

/** Returns the id of the club that the next call names. */
async function clubOfNextCall(page: Page, act: () => Promise<unknown>): Promise<string> {
  // Promise.all starts listening before act runs, so even the first call is caught. Without the
  // header the result is an empty string, which means that no club is named.
  const [request] = await Promise.all([page.waitForRequest(/\/api\//), act()]);
  return (await request.allHeaders())['x-peltra-club-id'] ?? '';
}

test('an organiser switches the club, and acts for it from then on', async ({ page }) => {
  await logIn(page, organiser);
  await showTab(page, '我的');
  await expect(ownClub(page)).toContainText('山野户外');

  await ownClub(page).getByRole('button', { name: '切换俱乐部' }).click();
  await expect(cardOf(page, '山野户外').getByText('管理中')).toBeVisible();
  await cardOf(page, '钱塘夜跑团').getByRole('button', { name: '切换', exact: true }).click();
  await expect(page.getByText('切换成功，即将返回')).toBeVisible();
  await expect(ownClub(page)).toContainText('钱塘夜跑团');

  expect(await clubOfNextCall(page, () => page.reload())).toBe('c102');
  await expect(ownClub(page)).toContainText('钱塘夜跑团');
});

test('the next person on the same phone sees nothing of the clubs', async ({ page }) => {
  await logIn(page, organiser);
  await logOut(page);

  await openCodePage(page, member);
  await codeField(page).fill('1234');
  await showTab(page, '消息');
  await expect(conversations(page).first()).toBeVisible();
  // Counts visible matches only; text in hidden elements is ignored.
  await expect(page.getByText('山野户外').filter({ visible: true })).toHaveCount(0);
  await showTab(page, '我的');
  await expect(page.getByRole('heading', { name: '林小满' })).toBeVisible();
  await expect(ownClub(page)).toHaveCount(0);
  expect(await clubOfNextCall(page, () => page.reload())).toBe('');
});

test('the end of the professional edition is announced once', async ({ page }) => {
  await logIn(page, clubOwner);
  await showTab(page, '我的');
  const dialog = page.getByRole('dialog', { name: '专业版即将到期' });
  await expect(dialog).toContainText(/到期时间: \d{4}-\d\d-\d\d \d\d:\d\d/);
  await dialog.getByRole('button', { name: '关闭' }).click();
  await expect(dialog).toBeHidden();

  // The dialog could come late, and toBeHidden passes at once while it is absent. Waiting for a
  // quiet network gives it time to show up.
  await page.reload({ waitUntil: 'networkidle' });
  await expect(ownClub(page)).toBeVisible();
  await expect(dialog).toBeHidden();
});
