/*
 * Tickets are followed through the wallet: checked in, passed to a friend, returned, paid and
 * refunded. Tickets are found by their title and judged by their stamp, their buttons or how many
 * of them are left. Payment and passing on go through a WeChat frame, and the journey has to
 * return from there before the wallet shows the result. The journeys rely on the tickets that the
 * sandbox gives the member, such as two with the same title.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { holdCalls, logIn, member, misbehave, pageInFront, showTab } from './steps.ts';

test.use({ expectedErrors: /Failed to load resource/ });

/** 许知夏 */
const friendNumber = '13957100005';

/**
 * Several tickets can share a title, and this takes the first in the list. Code that needs the
 * number of them uses its own locator.
 */
const ticket = (page: Page, title: string) =>
  page.getByRole('article').filter({ hasText: title }).first();
/**
 * The stamp is the last picture on a ticket, and its accessible name tells the state.
 */
const stamp = (page: Page, title: string) => ticket(page, title).getByRole('img').last();
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function openWallet(page: Page, cellphone: string): Promise<void> {
  await logIn(page, cellphone);
  await showTab(page, '我的');
  await button(page, '我的票夹').click();
}

async function openMenu(page: Page, title: string): Promise<void> {
  await ticket(page, title).getByRole('button', { name: '更多操作' }).click();
}

/** Scrolls down and loads more pages, until the ticket is there. */
async function scrollToTicket(page: Page, title: string) {
  const wanted = ticket(page, title);
  // The wheel scrolls whatever is under the mouse, so the mouse is first moved onto the list of
  // the page in front.
  await pageInFront(page, '票夹').getByRole('article').first().hover();
  await expect(async () => {
    await page.mouse.wheel(0, 600);
    await expect(wanted).toBeVisible({ timeout: 500 });
  }).toPass();
  // A locator searches anew whenever it is used, so callers can also use it to check that the
  // ticket has gone.
  return wanted;
}

test('a member checks in, finds old tickets, and retries a wallet that fails to load', async ({
  page,
}) => {
  await logIn(page, member);
  await showTab(page, '我的');
  // The fault is set before the wallet opens, so that its first load fails and the button to
  // reload appears.
  await misbehave(page, { method: 'ListMyTicketFeed', unreachable: true });
  await button(page, '我的票夹').click();
  await expect(page.getByText('网络连接失败')).toBeVisible();
  await misbehave(page, null);
  await button(page, '刷新').click();

  await expect(stamp(page, '徽杭古道')).toHaveAccessibleName('进行中');
  await ticket(page, '徽杭古道').getByRole('button', { name: '我要验票' }).click();
  await button(page, '确定').click();
  await expect(page.getByRole('dialog', { name: '验票成功' })).toContainText('徽杭古道');
  await page.goBack();
  await expect(stamp(page, '徽杭古道')).toHaveAccessibleName('已使用');
  await expect(ticket(page, '徽杭古道').getByRole('button', { name: '我要验票' })).toHaveCount(0);

  await button(page, '历史票夹').click();
  await expect(ticket(page, '梅家坞采茶')).toBeVisible();
  await expect(page).toHaveURL(/ticket_wallet\?isArchivedTickets=true/);
});

test('a friend takes a ticket that was sent by WeChat', async ({ page, browser, baseURL }) => {
  await openWallet(page, member);
  const weChat = page.frameLocator('iframe');
  const passOn = async () => {
    await ticket(page, '龙王山').getByRole('button', { name: '转赠' }).click();
    await button(page, '确定').click();
  };
  const tickets = page.getByRole('article').filter({ hasText: '龙王山' });
  await expect(tickets).toHaveCount(2);

  // Without the friend's card, no code is created.
  const calls: string[] = [];
  // The listener is added before the first attempt. The list is read after the error is shown,
  // when a call that creates a code would already be in it.
  page.on('request', (request) => calls.push(request.url()));
  await misbehave(page, { method: 'GetScreenShot', status: 400, msg: '图片没有画好' });
  await passOn();
  await expect(page.getByText('图片没有画好')).toBeVisible();
  await misbehave(page, null);
  expect(calls.filter((url) => url.endsWith('/TransferOutTicket'))).toEqual([]);

  await passOn();
  // Closing WeChat without sending leaves the ticket free, so the same steps can be repeated at
  // once.
  await weChat.getByRole('button', { name: '取消' }).click();
  await expect(page.getByText('还没有发给朋友')).toBeVisible();
  await passOn();
  await weChat.getByRole('button', { name: '苏禾' }).click();
  await weChat.getByRole('button', { name: '发送', exact: true }).click();
  const link = await weChat.getByRole('link').getAttribute('href');
  await weChat.getByRole('button', { name: '返回 Peltra' }).click();
  await expect(page.getByText('转赠成功')).toBeVisible();
  // Sending doesn't take the ticket away. The count falls from two to one after the friend has
  // accepted it.
  await expect(tickets).toHaveCount(2);

  await page.reload();
  // The first ticket is the same one as before, and after the reload the app still knows that it
  // was sent.
  await passOn();
  await expect(page.getByText('这张票已经发给过朋友')).toBeVisible();
  await button(page, '取消').click();

  // A context of its own keeps the friend's cookies and login apart from the member's. It gets the
  // base address, so that short paths work there too.
  const context = await browser.newContext({ baseURL: baseURL ?? '' });
  const friend = await context.newPage();
  await friend.goto(link ?? '');
  await expect(friend.getByText('林小满送你一张票')).toBeVisible();
  await friend.getByRole('textbox', { name: '手机号' }).fill(friendNumber);
  await friend.getByRole('textbox', { name: '验证码' }).fill('1234');
  await friend.getByRole('button', { name: '领取' }).click();
  await expect(friend.getByText('票已经在你的票夹里了')).toBeVisible();
  await page.reload();
  await expect(tickets).toHaveCount(1);

  // The ticket was accepted with a number and a code on the invitation page. The friend now logs
  // in to the app itself to find it in the wallet.
  await logIn(friend, friendNumber);
  await friend.goto('/ticket_wallet');
  await openMenu(friend, '龙王山');
  await expect(button(friend, '退回赠票')).toBeVisible();
  await context.close();
});

test('a ticket from a friend can be returned', async ({ page }) => {
  await openWallet(page, member);
  const present = await scrollToTicket(page, '桐庐芦茨湾');
  await openMenu(page, '桐庐芦茨湾');
  await button(page, '退回赠票').click();
  await button(page, '确定').click();
  await expect(page.getByText('操作成功')).toBeVisible();
  await expect(present).toHaveCount(0);
});

test('a ticket that is paid from the wallet is valid there, and the wallet is open only once', async ({
  page,
}) => {
  await openWallet(page, member);
  const unpaid = await scrollToTicket(page, '良渚慢慢走');
  await unpaid.getByRole('button', { name: '去支付' }).click();
  await button(page, '确认支付 ¥59.00').click();
  const weChat = page.frameLocator('iframe');
  await weChat.getByRole('button', { name: '立即支付' }).click();
  await weChat.getByRole('button', { name: '返回 Peltra' }).click();
  await button(page, '支付成功').click();
  // The ticket is searched for again, because it needn't be in view after the payment.
  await scrollToTicket(page, '良渚慢慢走');
  await expect(stamp(page, '良渚慢慢走')).toHaveAccessibleName('待出发');

  // One step back has to reach the profile. If the payment had opened a second wallet on top of
  // the first, this step would show the first one instead.
  await page.goBack();
  await expect(button(page, '我的票夹')).toBeVisible();
});

test('one ticket is refunded by the policy, and the organiser is asked about another', async ({
  page,
}) => {
  await openWallet(page, member);
  const tickets = page.getByRole('article').filter({ hasText: '龙王山' });
  await expect(tickets).toHaveCount(2);

  await openMenu(page, '龙王山');
  await button(page, '下车').click();
  // The first attempt is made without a reason and has to be refused. The same button works once a
  // reason is ticked.
  await button(page, '申请退票·1张').click();
  await expect(page.getByText('未选择退票原因')).toBeVisible();
  await page.getByRole('checkbox', { name: '自愿退款' }).check();
  await button(page, '申请退票·1张').click();
  await expect(page.getByRole('alertdialog')).toContainText('￥69.50');
  // The refund is agreed: it also takes place if the wallet is left before the answer.
  const answer = await holdCalls(page, /PartialRefundTicket$/);
  await button(page, '确定申请').click();
  await pageInFront(page, '票夹').getByRole('button', { name: '返回' }).click();
  await expect(button(page, '我的票夹')).toBeVisible();
  answer();
  await expect(page.getByText('退款成功')).toBeVisible();
  await button(page, '我的票夹').click();
  await expect(tickets).toHaveCount(1);

  await openMenu(page, '龙王山');
  await button(page, '下车').click();
  // With this reason nothing is refunded yet. The ticket stays in the wallet, marked as waiting,
  // and can't be passed on meanwhile.
  await page.getByRole('checkbox', { name: '特殊原因协商退款' }).check();
  await button(page, '申请退票·1张').click();
  await page.getByRole('textbox', { name: '申请退票' }).fill('膝盖受伤了');
  await button(page, '确定').click();
  // One ticket with this title is left after the refund, so the locator can be used here without
  // `first`.
  await expect(tickets).toContainText('退票申请中');
  await expect(tickets.getByRole('button', { name: '转赠' })).toHaveCount(0);
});
