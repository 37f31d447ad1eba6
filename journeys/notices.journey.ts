/*
 * Follows the number in the accessible name of the notices button, which is there before the first
 * visit and gone after it, and then opens a campaign from one of the notices.
 */
import { expect, test } from './journey.ts';
import { logIn, member, showTab } from './steps.ts';

test('a person reads the news of their campaigns, and opens one of them', async ({ page }) => {
  await logIn(page, member);
  await showTab(page, '消息');
  const notices = page.getByRole('button', { name: /^通知消息/ });
  await expect(notices).toHaveAccessibleName(/^通知消息\s*\d/);

  await notices.click();
  const record = page.getByRole('article').filter({ hasText: '上车成功' }).first();
  await expect(record).toContainText(/集合$/);
  await page.goBack();
  await expect(notices).not.toHaveAccessibleName(/^通知消息\s*\d/);

  await notices.click();
  await record.getByRole('button').click();
  await expect(page).toHaveURL(/post_detail/);
});
