/*
 * Follows one relation from both sides, with the member on one phone and a person without
 * followers on another. The stranger looks at their followers after the follow and again after the
 * unfollow. Meanwhile the member’s own count and list have to agree with each step.
 */
import { expect, test } from './journey.ts';
import { logIn, member, pageInFront, showTab } from './steps.ts';

/** A person without followers. */
const stranger = { id: 'u10001', cellphone: '15000000001' };

test('a person follows a stranger, who sees it at once, and unfollows them again', async ({
  page,
  openPhone,
}) => {
  await logIn(page, member);
  await page.goto(`/profile_page?userId=${stranger.id}&hasBackButton=true`);
  await page.getByRole('button', { name: '关注', exact: true }).click();
  await expect(page.getByText('添加熟人成功')).toBeVisible();
  await expect(page.getByRole('button', { name: '已关注' })).toBeFocused();

  const otherPage = await openPhone(stranger.cellphone);
  await showTab(otherPage, '我的');
  await otherPage.getByRole('button', { name: /粉丝/ }).click();
  await expect(otherPage.getByRole('heading', { name: '我的粉丝' })).toBeVisible();
  await otherPage.getByRole('button', { name: /林小满/ }).click();
  await expect(otherPage.getByRole('button', { name: '关注', exact: true })).toBeVisible();

  await page.goto('/');
  await showTab(page, '我的');
  const followed = page.getByRole('button', { name: /^\d+\s*关注$/ });
  // The member follows somebody by now, so a count of 0 isn’t loaded yet. Reading it too early
  // would spoil the comparison at the end.
  await expect(followed).not.toHaveText(/^0/);
  const count = Number.parseInt(await followed.innerText(), 10);
  await followed.click();
  // Newest first.
  const row = pageInFront(page, '我的关注').getByRole('listitem').getByRole('button').first();
  // Read before the row is opened, to check later that this very person has left the list.
  const nickname = await row.locator('span > span > span').first().innerText();
  await row.click();
  await page.getByRole('button', { name: '已关注' }).click();
  await expect(page.getByText('真的要和他散了吗？')).toBeVisible();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('取消成功')).toBeVisible();
  await page.goBack();
  await expect(pageInFront(page, '我的关注')).toBeVisible();
  await expect(page.getByRole('button', { name: nickname })).toHaveCount(0);
  await page.goBack();
  // If 5 was read above, 4 has to appear here.
  await expect(followed).toContainText(String(count - 1));

  await otherPage.goBack();
  // The followers were loaded before the unfollow, so they are fetched anew.
  await otherPage.reload();
  await expect(otherPage.getByText('还没有粉丝')).toBeVisible();
});
