/*
 * Has one browser change data on the sandbox server while another person's page is away, then
 * checks what that page shows on its return. Returning means either a visibilitychange event or a
 * switch between tabs inside the app. The first two tests keep a second person's view open while a
 * guest or an API client acts. The third moves the page's clock forward and records which requests
 * each return causes. Starting values are read from the page before any change, since the later
 * checks are relative to them.
 */
import type { Page } from '@playwright/test';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { holdCalls, logIn, member, showTab } from './steps.ts';

/** The founder of the club whose campaign is running. */
const organiser = { id: 'u1040', cellphone: '13800000006' };

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' });

/** Switches to another app and back. */
async function leaveAndReturn(page: Page): Promise<void> {
  // Each pass puts an own property on document that hides the browser's getter. It must be
  // configurable, or the second pass would throw when it defines the property again. The value is
  // set before the event, because listeners read it while handling the event.
  for (const state of ['hidden', 'visible']) {
    await page.evaluate((value) => {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, state);
  }
}

test('an organiser who returns sees the changes by a guest', async ({ page, openPhone }) => {
  const phone = await openPhone(organiser.cellphone);
  await showTab(phone, '我的');
  const fans = button(phone, /粉丝$/);
  // Waits for a loaded number that isn't zero, so that parseInt finds leading digits and count - 1
  // can't be negative.
  await expect(fans).toHaveText(/^[1-9]/);
  const count = Number.parseInt(await fans.innerText(), 10);
  await showTab(phone, 'Peltra');

  await logIn(page, member);
  await page.goto(`/profile_page?userId=${organiser.id}`);
  await button(page, '已关注').click();
  await button(page, '确定').click();
  await expect(page.getByText('取消成功')).toBeVisible();
  await showTab(phone, '我的');
  // With a count of 12 the pattern is ^11\b, which fits 11粉丝 but not 110粉丝. Chinese characters
  // aren't word characters in a regular expression, so the boundary needs no space.
  await expect(fans).toHaveText(new RegExp(`^${count - 1}\\b`));

  await phone.goto('/post_detail?postId=under-way');
  await expect(button(phone, '管理')).toBeVisible();
  await button(phone, /人一起/).click();
  const guest = phone.getByRole('listitem').filter({ hasText: '林小满' });
  await expect(guest).toBeVisible();
  // Shows that the mark is absent before the ticket is used, so that its later appearance comes
  // from the guest's action.
  await expect(guest.getByText('已签到')).toHaveCount(0);
  await page.goto('/ticket_wallet');
  const ticket = page.getByRole('article').filter({ hasText: '徽杭古道' });
  await ticket.getByRole('button', { name: '我要验票' }).click();
  await button(page, '确定').click();
  await expect(page.getByRole('dialog', { name: '验票成功' })).toBeVisible();
  await leaveAndReturn(phone);
  await expect(guest.getByText('已签到')).toBeVisible();
});

test('the staff of a club who return see new applicants and members', async ({
  openPhone,
  sandbox,
}) => {
  const founder = '13800000004';
  const club = { clubId: 'c101' };
  const enter = async (cellphone: string) =>
    clientOf(
      sandbox.url,
      PeltraService,
      (await enterSandbox(sandbox.url, cellphone)).sessionId,
      club.clubId,
    );
  const page = await openPhone(founder);
  const rows = page.getByRole('article');
  await page.goto('/member_applications?clubID=c101&clubName=山野户外');
  await expect(button(page, /^同意/)).toHaveCount(2);
  await (await enter('13911112222')).callUserJoinClub({ ...club, reason: '想学攀岩' });

  // While people aim at a button, no other row may slide under their finger: the old rows disappear first.
  const release = await holdCalls(page, /ListMembersOfClub$/, { times: 1 });
  // Playwright tries the handler registered last first. So the first matching call passes through
  // here, and the hold is left for the next one.
  await page.route(/ListMembersOfClub$/, (route) => route.continue(), { times: 1 });
  await leaveAndReturn(page);
  await expect(button(page, /^同意/)).toHaveCount(0);
  release();
  await expect(rows.first()).toContainText('想学攀岩');

  // Without news, nothing moves.
  await rows.last().scrollIntoViewIfNeeded();
  // The last row's place is compared after two returns: one whose answer has arrived, and one
  // whose call is aborted. Neither may shift the row, and the failed call must leave all three
  // applicants.
  const place = await rows.last().boundingBox();
  const answer = page.waitForResponse(/ListMembersOfClub$/);
  await leaveAndReturn(page);
  await answer;
  await page.route(/ListMembersOfClub$/, (route) => route.abort(), { times: 1 });
  await leaveAndReturn(page);
  await expect(button(page, /^同意/)).toHaveCount(3);
  expect(await rows.last().boundingBox()).toEqual(place);

  await page.goto('/club_members_page?clubID=c101&clubName=山野户外&clubLogo=&clubUserID=u1001');
  const heading = page.getByRole('heading', { name: /已添加的成员 \d+/ });
  // A heading that ends in 12 gives 12 after the split at the space, and the approval below must
  // make it 13.
  const count = Number((await heading.innerText()).split(' ')[1]);
  const staff = await enter(founder);
  const { items } = await staff.callListMembersOfClub({ ...club, applying: true });
  await staff.callClubApproveUserJoin({ clubMemberId: items[0]?.clubMemberId ?? '', agree: true });
  await leaveAndReturn(page);
  await expect(heading).toHaveText(`已添加的成员 ${count + 1}`);
});

test('the home list is loaded anew after an hour, or a day later for somebody who reads further down', async ({
  page,
}) => {
  await logIn(page, member);
  const title = await page.getByRole('article').getByRole('heading').first().innerText();
  // Found by its title and not by position, so it stays the same card if the list changes.
  const first = page.getByRole('article').filter({ hasText: title });
  let hours = 0;
  const loads: string[] = [];
  page.on('request', (request) => loads.push(request.url().split('/').at(-1) ?? ''));
  const returnAfter = async (more: number) => {
    hours += more;
    // Date.now() is the real time of the test process, so the hours have to add up: the four
    // returns are 2, 4, 28 and 220 hours ahead of it.
    await page.clock.setSystemTime(Date.now() + hours * 3_600_000);
    // Emptied in place before the tabs are switched, so that the checks see only the requests of
    // this return.
    loads.length = 0;
    for (const tab of ['消息', 'Peltra']) await showTab(page, tab);
  };

  await returnAfter(2);
  await expect.poll(() => loads).toContain('ListRecommendedUsers');

  // The wheel acts on whatever is under the pointer, so the pointer has to be over the list first.
  await first.hover();
  await page.mouse.wheel(0, 3000);
  await expect(first).not.toBeInViewport();
  await returnAfter(2);
  // The participants are loaded after the list.
  await expect.poll(() => loads).toContain('GetActivityParticipantsSummary');
  // Means something only after the poll above: checked at once, it would pass because nothing had
  // been requested yet.
  expect(loads).not.toContain('ListRecommendedUsers');
  await returnAfter(24);
  await expect(first).toBeInViewport();

  // A range of dates that is over would leave the list empty.
  for (const name of ['时间', '一周内', '确定']) await button(page, name).click();
  await expect(button(page, /^时间 \d/)).toBeVisible();
  // Eight days outlast the chosen week, so the button must lose its dates.
  await returnAfter(24 * 8);
  await expect(button(page, /^时间$/)).toBeVisible();
});
