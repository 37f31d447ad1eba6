/*
 * Puts a member and the founder of a club on two phones, and checks that what one does in a chat
 * reaches the other: blocking, removing, leaving, ending the group. Each test goes from the
 * campaign page to a chat and switches between the phones, so most steps rely on the one before,
 * made on the other phone. Failures set with `misbehave` come before the same action succeeds, to
 * show that the refused one changed nothing.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member, messageField, misbehave, showTab } from './steps.ts';

test.use({ expectedErrors: /status of [45]00/ });

/** The founder of the club whose campaign the member has joined. */
const founder = '13957100033';
const campaign = '/post_detail?postId=on-board';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function write(page: Page, text: string): Promise<void> {
  await messageField(page).fill(text);
  await button(page, '发送').click();
}

test('a blocked person can’t write, until the block ends', async ({ page, openPhone }) => {
  const guest = await openPhone(member);
  await guest.goto(campaign);
  await button(guest, '联系').click();
  // The guest writes first, which gives the founder a chat to open from the list.
  await write(guest, '周日几点集合？');

  await logIn(page, founder);
  await showTab(page, '消息');
  await page.getByText('周日几点集合？').click();
  const menu = button(page, '更多操作');
  await menu.click();
  await button(page, '举报').click();
  await expect(button(page, '提交')).toBeDisabled();
  await page.getByRole('checkbox', { name: '骚扰' }).check();
  await misbehave(page, { method: 'CreateReport', status: 500 });
  await button(page, '提交').click();
  await expect(page.getByText('服务器异常')).toBeVisible();
  await misbehave(page, null);
  // The reason stays ticked after the failure, so submitting again is enough.
  await button(page, '提交').click();
  await expect(page.getByText('举报成功')).toBeVisible();

  await menu.click();
  await button(page, '拉黑').click();
  await expect(page.getByText('拉黑成功')).toBeVisible();
  await write(guest, '那我先出发了');
  const resend = button(guest, '没有发送成功，重新发送');
  // The block shows on the sender's phone as a message that wasn't sent. The same message is sent
  // again once the block has ended.
  await expect(resend).toBeVisible();

  await menu.click();
  await misbehave(page, { method: 'UnblockUser', status: 400, msg: '稍后再试' });
  await button(page, '取消拉黑').click();
  await expect(page.getByText('稍后再试')).toBeVisible();
  // The menu must go on offering to unblock, since the backend has refused to.
  await expect(button(page, '取消拉黑')).toBeVisible();
  await misbehave(page, null);

  // Ends the block from the list instead of the chat's menu, so the menu has to learn of it; the
  // last lines check that.
  await page.goto('/user_blocklist');
  await expect(page.getByText('林小满')).toBeVisible();
  await button(page, '移出').click();
  await button(page, '确定').click();
  await expect(page.getByText('已移除黑名单')).toBeVisible();
  await resend.click();
  await button(guest, '确定').click();
  await expect(resend).toHaveCount(0);
  await page.goto('/');
  await showTab(page, '消息');
  await page.getByText('那我先出发了').click();
  await menu.click();
  await expect(button(page, '拉黑')).toBeVisible();
});

test('a member is removed, comes back, leaves, and sees the group end', async ({
  page,
  openPhone,
}) => {
  const guest = await openPhone(member);
  // Starts from the campaign page each time, so it serves for the first visit as well as for
  // coming back after being removed or leaving.
  const enter = async (phone: Page) => {
    await phone.goto(campaign);
    await button(phone, '群组').click();
    await expect(messageField(phone)).toBeVisible();
  };
  await enter(guest);
  await logIn(page, founder);
  await enter(page);

  await button(page, '群聊设置').click();
  await button(page, '管理林小满').click();
  await button(page, '将TA移出群聊').click();
  await button(page, '确定').click();
  await expect(page.getByText('已移除成功')).toBeVisible();
  await expect(button(page, '管理林小满')).toHaveCount(0);
  await expect(guest.getByText('你已被移出群聊')).toBeVisible();
  await button(guest, '知道了').click();

  await page.goBack();
  await enter(guest);
  // Screen readers read the status.
  await expect(page.getByRole('status').filter({ hasText: '林小满加入群聊' })).toHaveCount(1);
  await button(page, '群聊设置').click();
  await button(guest, '群聊设置').click();
  // Only the founder can end the group; a member can just leave it.
  await expect(button(guest, '解散群聊')).toHaveCount(0);
  // Set through the founder's page, yet it is the guest's request that fails: the setting holds
  // for both phones.
  await misbehave(page, { method: 'LeaveParty', status: 500 });
  // The first round meets the failure and stays in the group. It then lifts the failure, so the
  // second round leaves and lands on the campaign page.
  for (const outcome of [guest.getByText('服务器异常'), button(guest, '群组')]) {
    await button(guest, '退出群聊').click();
    await button(guest, '确定').click();
    await expect(outcome).toBeVisible();
    await misbehave(page, null);
  }

  // The guest has to be in the group again to see it end.
  await enter(guest);
  await button(page, '解散群聊').click();
  await button(page, '确定').click();
  await expect(button(page, '群组')).toBeVisible();
  // The founder is led back to the campaign, while the guest stays in the chat and reads why
  // writing is over.
  await expect(guest.getByText('无法在已解散的讨论组中发送消息')).toBeVisible();
});

test('tickets lead to their organiser, and the list of participants to each of them', async ({
  page,
  openPhone,
}) => {
  await logIn(page, member);
  await page.goto('/ticket_wallet');
  await button(page, '更多操作').first().click();
  await button(page, '联系主理人').click();
  await button(page, '在线联系').click();
  // The prefix tells a chat between two people; who the other one is doesn't matter here.
  await expect(page).toHaveURL(/\/chat_room\?convID=c2c_/);
  await write(page, '可以带狗吗？');
  await expect(page.getByText('可以带狗吗？')).toBeVisible();

  const host = await openPhone(founder);
  await host.goto(campaign);
  await expect(button(host, '管理')).toBeVisible();
  await host.getByRole('button', { name: /人一起/ }).click();
  await button(host, '联系林小满').click();
  await button(host, '在线联系').click();
  await expect(host.getByRole('heading', { name: '林小满' })).toBeVisible();
  await write(host, '球拍我多带了一把');
  // The last one belongs to the message just written, so it leads to the founder's own profile.
  await button(host, '赵一诺的主页').last().click();
  await expect(host).toHaveURL(/\/profile_page\?userId=u/);
});
