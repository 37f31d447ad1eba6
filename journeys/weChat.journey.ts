/*
 * Plays a person's dealings with WeChat on a gallery page, where WeChat appears as an iframe. One
 * journey binds and unbinds an account and collects the requests, the other sends a card and then
 * meets a missing app. In both, WeChat counts as closed once no iframe is left.
 */
import { expect, test } from './gallery.ts';

test.use({ expectedErrors: /status of 404/ });

test('a WeChat account is bound and unbound, each only with the person’s consent', async ({
  page,
}) => {
  await page.goto('/gallery?group=wechat');
  const row = page.getByRole('button', { name: '绑定微信' });
  const confirm = page.getByRole('button', { name: '确定' });
  const weChat = page.frameLocator('iframe');
  const calls: string[] = [];
  // Listening starts before the first tap, so a binding request sent too early can't be missed.
  page.on('request', (request) => calls.push(request.url()));

  await row.click();
  await page.getByRole('button', { name: '取消' }).click();
  for (const leave of [
    () => weChat.getByRole('button', { name: '拒绝' }).click(),
    () => page.goBack(),
  ]) {
    await row.click();
    await confirm.click();
    await expect(weChat.getByText('Peltra 申请获得你的昵称和头像')).toBeVisible();
    await leave();
    await expect(page.locator('iframe')).toHaveCount(0);
    // The same row is tapped again in the next round, so the previous attempt must have ended.
    await expect(row).toHaveAttribute('aria-busy', 'false');
  }

  // Cancelling, refusing and going back have all been tried by now, and none may have sent the
  // binding request.
  expect(calls.filter((url) => url.endsWith('/BindWeixin'))).toEqual([]);

  await row.click();
  await confirm.click();
  await weChat.getByRole('button', { name: '允许' }).click();
  await expect(page.getByText('绑定成功')).toBeVisible();
  await expect(row).toContainText('已绑定');

  await row.click();
  await confirm.click();
  await expect(page.getByText('解绑成功')).toBeVisible();
  await expect(row).not.toContainText('已绑定');
});

test('a card is sent to a friend, and a person without WeChat reads the reason', async ({
  page,
}) => {
  await page.goto('/gallery?group=wechat');
  const weChat = page.frameLocator('iframe');
  await page.getByRole('button', { name: '邀请教练' }).click();
  await weChat.getByRole('button', { name: '林小满' }).click();
  await expect(weChat.getByRole('dialog')).toContainText('山野邀请你成为教练');
  await weChat.getByRole('button', { name: '发送', exact: true }).click();
  await expect(weChat.getByText('已发送')).toBeVisible();
  await expect(page.locator('iframe')).toHaveCount(0);

  // Set only after the card was sent, so just the sharing of the poster gets the 404.
  await page.route('**/wechat/apps/*', (route) => route.fulfill({ status: 404 }));
  await page.getByRole('button', { name: '分享海报' }).click();
  await expect(page.getByText('请先安装微信')).toBeVisible();
});
