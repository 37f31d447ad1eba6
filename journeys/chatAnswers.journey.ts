/*
 * Writes to an organiser with `isLively` on and waits for an answer that the test itself doesn't
 * send; any of three phrases will do, as the wording varies.
 */
import { expect, test } from './journey.ts';
import { logIn, member, messageField } from './steps.ts';

test.use({ isLively: true });

test('an organiser of the sandbox answers a message', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/post_detail?postId=on-board');
  await page.getByRole('button', { name: '联系', exact: true }).click();
  await messageField(page).fill('谢谢！');
  await page.getByRole('button', { name: '发送', exact: true }).click();
  const answer = page.getByRole('listitem').getByText(/不客气|客气啥|小事小事/);
  await expect(answer).toBeVisible();
});
