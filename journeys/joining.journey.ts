/*
 * Checks how people get on board from a campaign's page: the button in its bottom bar, the sheet
 * in which a group is chosen, and the order page behind it. What the bar offers depends on the
 * person's state, so the tests visit prepared campaigns as a member or as the organiser. Failures
 * and delays are injected into single calls, and have to be in place before the step that triggers
 * the call.
 */
import type { Page } from '@playwright/test';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { holdCalls, logIn, member, misbehave, organiser } from './steps.ts';

test.use({ expectedErrors: /Failed to load resource/ });

/**
 * Matches a part of the name, so 上车 also finds a button with a price after it.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name });
/** At the bottom of the campaign's page. */
const barButton = (page: Page, name: string) =>
  page.getByRole('contentinfo').getByRole('button', { name });
const group = (page: Page, name: string) => page.getByRole('radio', { name });

test('a member chooses a group, reaches its order and comes back to the campaign', async ({
  page,
}) => {
  await logIn(page, member);
  await page.goto('/post_detail?postId=free-places');
  await barButton(page, '上车 (¥128.00)').click();

  const sheet = page.getByRole('dialog', { name: '上车' });
  // The sheet opens with a group already chosen. The price on its button follows the choice.
  await expect(group(page, '自带帐篷')).toBeChecked();
  await group(page, '亲子大帐').check();
  // This group is full, so the sheet asks whether to join the waiting list. Declining leaves the
  // sheet open for another choice.
  await sheet.getByRole('button', { name: /¥699.5/ }).click();
  await expect(page.getByText('确定候补上车吗?')).toBeVisible();
  await button(page, '取消').click();
  await expect(sheet).toBeVisible();

  await group(page, '拎包入住').check();
  await sheet.getByRole('button', { name: /¥398/ }).click();
  // The `\b` keeps a longer id, such as free-places-20, from passing as free-places-2.
  await expect(page).toHaveURL(/\/place_order\?postId=free-places&campaignId=free-places-2\b/);
  await expect(page.getByRole('heading', { name: '上车' })).toBeVisible();
  await expect(button(page, '确认支付 ¥398.00')).toBeVisible();

  // The campaign loads the person's state again, and reports a failure.
  await misbehave(page, { method: 'ListParticipantStatus', status: 500 });
  await page.goBack();
  await expect(page).toHaveURL(/\/post_detail\?postId=free-places/);
  // Going back leads to the plain campaign, not to the sheet from which the person left.
  await expect(sheet).toBeHidden();
  await expect(barButton(page, '重新加载')).toBeVisible();
  // Ends the failure before the retry, which then has to bring back the first label with its
  // price.
  await misbehave(page, null);
  await barButton(page, '重新加载').click();
  await expect(barButton(page, '上车 (¥128.00)')).toBeVisible();
});

test('an impatient finger opens the order of a free campaign without placing it', async ({
  page,
}) => {
  await logIn(page, member);
  await page.goto('/post_detail?postId=imperial-street');
  await barButton(page, '上车').tap();
  // The result isn't kept, so a held call is never released. If the hasty tap placed the order,
  // the button would stay busy and the last check would fail.
  await holdCalls(page, /JoinCampaign$/);
  await page.getByRole('dialog').getByRole('button', { name: '上车' }).tap();
  const pay = button(page, '确认支付');
  await pay.tap();
  await expect(pay).toHaveAttribute('aria-busy', 'false');
});

test('the button of each state has an action or says why not', async ({ page }) => {
  await logIn(page, member);

  await page.goto('/post_detail?postId=unpaid');
  await barButton(page, '去支付').click();
  // The existing order is opened by its id, rather than a new one being made.
  await expect(page).toHaveURL(/\/place_order\?postId=unpaid&campaignId=unpaid-1&orderId=\d+/);
  await expect(button(page, '确认支付 ¥59.00')).toBeVisible();

  await page.goto('/post_detail?postId=insurance');
  await barButton(page, '领取保障').click();
  await expect(page.getByText('去领取保险')).toBeVisible();
  await expect(page).toHaveURL(/\/ticket_wallet/);

  await page.goto('/post_detail?postId=sold-out');
  await expect(barButton(page, '已满座')).toBeDisabled();
  // The bar's main button is disabled, but the group chat still responds: it explains itself to
  // people without a place, and opens for those on board, even after the end.
  await barButton(page, '群组').click();
  await expect(page.getByText('上车后可加入群组')).toBeVisible();

  await page.goto('/post_detail?postId=on-board');
  await expect(barButton(page, '已上车')).toBeDisabled();
  await barButton(page, '群组').click();
  await expect(page).toHaveURL(/\/chat_room\?convID=group_party-on-board/);

  await page.goto('/post_detail?postId=just-over');
  await expect(barButton(page, '活动已结束')).toBeDisabled();
  await barButton(page, '群组').click();
  await expect(page).toHaveURL(/\/chat_room\?convID=group_party-just-over/);

  await page.goto('/post_detail?postId=winter-training');
  await barButton(page, '上车').click();
  await page.getByRole('dialog').getByRole('button', { name: '上车' }).click();
  await expect(page.getByText('仅限俱乐部成员报名，请先加入俱乐部')).toBeVisible();
  // A refusal keeps the sheet open, so the person can try again from it. The next test depends on
  // that.
  await expect(page.getByRole('dialog')).toBeVisible();
});

test('a person whom the club accepts meanwhile gets on from the open sheet', async ({
  page,
  sandbox,
}) => {
  await logIn(page, member);
  await page.goto('/post_detail?postId=winter-training');
  await barButton(page, '上车').click();
  const join = page.getByRole('dialog').getByRole('button', { name: '上车' });
  await join.click();
  await expect(page.getByText('仅限俱乐部成员报名，请先加入俱乐部')).toBeVisible();

  const { sessionId } = await enterSandbox(sandbox.url, organiser);
  // The organiser acts for the club through a session of their own, while the member's page stays
  // untouched with its sheet open.
  const club = clientOf(sandbox.url, PeltraService, sessionId, 'c101');
  const { items } = await club.callListMembersOfClub({ clubId: 'c101', applying: true });
  const application = items.find(({ user }) => user?.nickname === '林小满');
  await club.callClubApproveUserJoin({ clubMemberId: application?.clubMemberId, agree: true });
  // The same button again, without a reload: the earlier refusal must not be remembered.
  await join.click();
  await expect(page).toHaveURL(/\/place_order\?postId=winter-training/);
});

test('the organiser finds the management beside the button', async ({ page }) => {
  await logIn(page, organiser);
  await page.goto('/post_detail?postId=winter-training');
  // Here the bar has 管理, which opens the tools for editing the campaign.
  await barButton(page, '管理').click();
  await expect(button(page, '编辑活动')).toBeVisible();
});
