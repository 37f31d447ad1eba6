/*
 * Checks the list of messages against other phones that write to the same account: order, badges,
 * deletion, a login elsewhere, and lost connections. Test phones from the sandbox send the
 * messages while the browser page shows the receiving side. The member's user id comes from a test
 * phone too, since messages are addressed by it. Many checks wait for something visible first,
 * because a check for absence would pass at once on a page that is still loading.
 */
import type { Page, Route } from '@playwright/test';
import { openTestPhone } from '../sandbox/chat/testPhone.ts';
import type { Sandbox } from '../sandbox/server.ts';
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

const friendOf = '13800000004';

const messagesTab = (page: Page) =>
  page.getByRole('navigation').getByRole('button', { name: '消息' });

/** Opens the list of messages with a new one from a friend. */
async function hearOfFriend(page: Page, { url }: Sandbox) {
  const friendsPhone = await openTestPhone(url, friendOf);
  const { userId } = await openTestPhone(url, member);
  // Written before the login, so the message is already waiting when the list opens.
  await friendsPhone.write('1', `c2c_${userId}`, '周六去爬山吗？');
  await logIn(page, member);
  await showTab(page, '消息');
  // A locator is looked up anew at each use, so this one still finds the row after it has been
  // deleted and has come back.
  return {
    row: conversations(page).filter({ hasText: '周野' }),
    writeAgain: (text: string) => friendsPhone.write('2', `c2c_${userId}`, text),
  };
}

async function countUnread(page: Page): Promise<number> {
  // Drops everything but digits: a label with 12 gives 12, and one without a badge gives 0. A
  // capped badge such as 99+ would give 99 and hide further growth.
  return Number((await messagesTab(page).innerText()).replace(/\D/g, ''));
}

test('a new message moves its row to the top, and all badges count it', async ({
  page,
  sandbox,
}) => {
  const organisersPhone = await openTestPhone(sandbox.url, organiser);
  const friendsPhone = await openTestPhone(sandbox.url, friendOf);
  const { userId } = await openTestPhone(sandbox.url, member);
  await organisersPhone.write('1', `c2c_${userId}`, '明天见');
  await friendsPhone.write('1', `c2c_${userId}`, '周六去爬山吗？');

  await logIn(page, member);
  await showTab(page, '消息');
  await expect(conversations(page).first()).toContainText('周六去爬山吗？');
  // innerText doesn't wait for the badge; read too early, it would make the starting count 0.
  await expect(messagesTab(page)).toContainText(/\d/);
  const before = await countUnread(page);

  await organisersPhone.write('2', `c2c_${userId}`, '带上雨衣');
  await expect(conversations(page).first()).toContainText('带上雨衣');
  // Polled, since the badge may change later than the row.
  await expect.poll(() => countUnread(page)).toBe(before + 1);
});

test('a deleted conversation comes back with the next message', async ({ page, sandbox }) => {
  const { writeAgain, row } = await hearOfFriend(page, sandbox);
  await row.getByRole('button', { name: '删除' }).click();
  // Cancelling first shows that the row goes only after the confirmation.
  await page.getByRole('button', { name: '取消' }).click();
  await expect(row).toBeVisible();
  await row.getByRole('button', { name: '删除' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(row).toHaveCount(0);

  await writeAgain('还在吗？');
  await expect(row).toContainText('还在吗？');
});

test('a tap on the tab scrolls back to the top, and the app asks about notifications once', async ({
  page,
}) => {
  await logIn(page, member);
  await showTab(page, '消息');
  const prompt = page.getByText('开启推送通知，不错失重要消息～');
  await expect(prompt).toBeVisible();
  // Waits until at least eight rows exist, as nth counts from zero. On a shorter list, the last
  // row might be in view without any scrolling.
  await conversations(page).nth(7).scrollIntoViewIfNeeded();
  await conversations(page).last().scrollIntoViewIfNeeded();
  await expect(prompt).not.toBeInViewport();
  // The tab is already open, so this second tap only scrolls.
  await showTab(page, '消息');
  await expect(prompt).toBeInViewport();

  await page.getByRole('button', { name: '关闭' }).click();
  await expect(prompt).toHaveCount(0);
  await page.reload();
  // Wait for the list, or the missing prompt would prove nothing.
  await expect(conversations(page).first()).toBeVisible();
  await expect(prompt).toHaveCount(0);
});

test('a login on another device ends the chat, which asks once and can take over again', async ({
  page,
  sandbox,
}) => {
  await logIn(page, member);
  await showTab(page, '消息');
  await expect(conversations(page).first()).toBeVisible();

  const otherDevice = await openTestPhone(sandbox.url, member);
  await otherDevice.ask('logIn', {});
  await page.getByRole('button', { name: '重新登录' }).click();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  // Asked repeatedly, because a single call right after the click could come before the page has
  // taken over.
  const askOnOtherDevice = async () => (await otherDevice.ask('getTotalUnreadCount', {})).code;
  await expect.poll(askOnOtherDevice).toBe(6208);

  const friendsPhone = await openTestPhone(sandbox.url, friendOf);
  // Both devices share one user id, so this message shows that the page receives again.
  await friendsPhone.write('1', `c2c_${otherDevice.userId}`, '你在吗？');
  await expect(conversations(page).first()).toContainText('你在吗？');
});

test.describe('without a network', () => {
  // Calls that are running at the log-out are refused.
  test.use({ expectedErrors: /Failed to load resource: (net::|.*401)/ });

  test('a notice whose first request fails late appears by itself', async ({ page }) => {
    await logIn(page, organiser);
    const loseAnswer = async (route: Route) => {
      // The chat is connected by then.
      await conversations(page).first().waitFor();
      await route.abort();
    };
    // Only the first request is lost. Nothing on the page is pressed afterwards, so the notice can
    // appear only if the app asks again.
    await page.route('**/*GetParticipatedRecordUnreadCount', loseAnswer, { times: 1 });
    await showTab(page, '消息');
    await expect(page.getByRole('button', { name: /^通知消息.*上车成功/ })).toBeVisible();
  });

  test('chats are there at once, and the next person on the phone sees none of them', async ({
    page,
    sandbox,
  }) => {
    const { row } = await hearOfFriend(page, sandbox);
    await expect(row).toBeVisible();

    // Cuts off the data calls but not the page's own files: the app starts, and the row must come
    // from what the phone has kept.
    await page.route(/\/(api|im)\//, (route) => route.abort());
    await page.reload();
    await expect(row).toContainText('周六去爬山吗？');
    // The log-out and the next login need the server again.
    await page.unrouteAll();

    await logOut(page);
    await openCodePage(page, organiser);
    await codeField(page).fill('1234');
    await showTab(page, '消息');
    await expect(page.getByRole('button', { name: /^山野户外 Club/ })).toBeVisible();
    // The search for the old message counts only once loading is over.
    await expect(page.getByRole('status', { name: '加载中' })).toHaveCount(0);
    await expect(conversations(page).filter({ hasText: '周六去爬山吗？' })).toHaveCount(0);
  });
});
