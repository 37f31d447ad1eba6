/*
 * Plays both sides of a sign-up: a participant pays on one phone while the organiser manages the
 * list on another. The first test needs the paid sign-up before the organiser opens the list, and
 * ends back on the guest's page, where the reminder and the removal must have arrived. The second
 * uses another campaign to export answers and to get a number for calling. Server failures are
 * provoked in both, and the same action is then repeated successfully.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member, misbehave, organiser } from './steps.ts';

test.use({ expectedErrors: /status of 500/ });

/**
 * Playwright matches a string as a part of the name unless told otherwise. Without exact, '管理'
 * would also find '管理林小满'.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' });

async function openPeople(page: Page, postId: string): Promise<void> {
  await page.goto(`/post_detail?postId=${postId}`);
  // The organiser is known when this button is there.
  await expect(button(page, '管理')).toBeVisible();
  await button(page, /人一起/).click();
}

async function signUp(page: Page, postId: string): Promise<void> {
  // The campaign id is the post id with a group number, so 'longjing' orders 'longjing-1'.
  await page.goto(`/place_order?postId=${postId}&campaignId=${postId}-1`);
  await button(page, /^确认支付/).click();
  const weChat = page.frameLocator('iframe[title="微信"]');
  await weChat.getByRole('button', { name: '立即支付' }).click();
  await weChat.getByRole('button', { name: '返回 Peltra' }).click();
  await button(page, '支付成功').click();
  await expect(page).toHaveURL(/\/ticket_wallet\?/);
}

test('an organiser reminds and removes a participant, who has signed up on another phone', async ({
  page,
  openPhone,
}) => {
  const guest = await openPhone(member);
  await signUp(guest, 'longjing');

  await logIn(page, organiser);
  await openPeople(page, 'longjing');
  const sheet = page.getByRole('dialog', { name: '参与者' });
  await button(page, '管理林小满').click();
  // This campaign has no questions.
  await expect(button(page, '查看用户信息')).toHaveCount(0);
  await expect(button(page, '下载用户信息表')).toHaveCount(0);
  await button(page, '验票提醒').click();
  await expect(page.getByText('已提醒TA验票')).toBeVisible();

  await button(page, '管理林小满').click();
  await button(page, '将TA移出活动').click();
  const reason = page.getByRole('textbox', { name: '确定将TA移出活动?' });
  // The sentence has 12 characters and is padded with 29 more to 41, one above what the field
  // keeps. The check after the failure expects 40, and so also proves that the text survives it.
  await reason.fill('这次只带走过十公里的朋友'.padEnd(41, '～'));
  await misbehave(page, { method: 'KickParticipant', status: 500 });
  await button(page, '确定').click();
  await expect(page.getByText('服务器异常')).toBeVisible();
  await expect(reason).toHaveValue('这次只带走过十公里的朋友'.padEnd(40, '～'));
  await misbehave(page, null);
  // After a failure the app loads the list again, since the removal may have happened.
  await expect(button(page, '确定')).toHaveAttribute('aria-busy', 'false');
  await reason.fill('这次只带走过十公里的朋友');
  await button(page, '确定').click();
  await expect(page.getByText('移除成功')).toBeVisible();
  await expect(sheet.getByText('林小满')).toHaveCount(0);
  // Other participants are still listed, so the name isn't missing merely because the list is
  // empty.
  await expect(sheet.getByRole('listitem')).not.toHaveCount(0);

  await guest.goto('/my_order_messages');
  const news = guest.getByRole('article').filter({ hasText: '已被移出活动' });
  await expect(news).toContainText('理由：这次只带走过十公里的朋友');
  await expect(guest.getByText('主理人提醒你验票')).toBeVisible();
});

test('an organiser exports the answers, and calls a participant', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await logIn(page, '13957100033');
  await openPeople(page, 'on-board');
  await button(page, '管理林小满').click();
  await button(page, '查看用户信息').click();
  await expect(page.getByText('TA还没有填写报名信息')).toBeVisible();
  await button(page, '关闭').last().click();

  const exporting = /ExportQuestionnaire$/;
  // An empty file counts as a failed download too, even with status 200. Each answer is used for
  // one request, so the export after the loop reaches the backend.
  for (const answer of [{ status: 200, body: '' }, { status: 500 }]) {
    await page.route(exporting, (route) => route.fulfill(answer), { times: 1 });
    await button(page, '下载用户信息表').click();
    await expect(page.getByText('下载失败')).toBeVisible();
    // The message must disappear before the next round, which could otherwise take the old one for
    // its own.
    await expect(page.getByText('下载失败')).toHaveCount(0);
  }
  // The wait starts before the tap, since a quick download could be over before a later one
  // listens.
  const downloading = page.waitForEvent('download');
  await button(page, '下载用户信息表').click();
  const download = await downloading;
  expect(download.suggestedFilename()).toBe('questionnaire-badminton.xlsx');
  expect((await readFile(await download.path())).includes('林小满')).toBe(true);
  // The export closes the sheets, which is why the participants are opened again below.
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await button(page, /人一起/).click();
  await button(page, '联系林小满').click();
  await button(page, '拨打电话').click();
  await expect(page.getByText('139-****-0033')).toBeVisible();
  await button(page, '更换拨号号码').click();
  await page.getByRole('textbox', { name: '拨号号码' }).fill('10086');
  await button(page, '立即呼叫').last().click();
  await expect(page.getByText('请填写正确的手机号')).toBeVisible();
  await page.getByRole('textbox', { name: '拨号号码' }).fill('13912345678');
  await page.keyboard.press('Enter');
  // Tap at once: the browser soon asks for an app to dial with, and then ignores taps.
  await button(page, /复制加密号码/).click();
  await expect(page.getByText('复制成功')).toBeVisible();
  // The copied number begins with 170, so it can't be the number that was typed, which begins with
  // 139.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/^170\d{8}$/);
});
