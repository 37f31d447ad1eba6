/*
 * Drives the chat room in a real browser: in one test two people write to each other on two pages,
 * in the other voice messages are played. The helpers form one path: open the room by its address,
 * wait for its message field, send with Enter, then look at the newest list item on the sender's
 * own page. What arrives at the other person is asserted separately on the friend's page.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { awaitStored, logIn, member, messageField, organiser } from './steps.ts';

// The app retries without a connection.
test.use({ expectedErrors: /ERR_INTERNET_DISCONNECTED|WebSocket|Failed to fetch/ });

const lastMessage = (page: Page) => page.getByRole('main').getByRole('listitem').last();

async function openChat(page: Page, convID: string, name: string): Promise<void> {
  await page.goto(`/chat_room?convID=${convID}&convName=${encodeURIComponent(name)}`);
  await messageField(page).waitFor();
}

async function say(page: Page, text: string): Promise<void> {
  await messageField(page).fill(text);
  await messageField(page).press('Enter');
  await expect(lastMessage(page)).toContainText(text);
}

test('two people talk, also when one of them is offline for a while', async ({
  page,
  openPhone,
}) => {
  const friend = await openPhone(member);
  await logIn(page, organiser);
  await openChat(page, 'c2c_im-u1002', '林小满');
  // The draft has to be in storage before the reload, otherwise the field could come back without
  // it.
  await awaitStored(page, 'chat_texts', () => messageField(page).fill('周六去不去？'));
  await page.reload();
  await expect(messageField(page)).toHaveValue('周六去不去？');
  await messageField(page).press('Enter');
  await expect(messageField(page)).toHaveValue('');

  const tab = friend.getByRole('navigation').getByRole('button', { name: /消息/ });
  await tab.click();
  await friend.getByRole('button', { name: /周六去不去/ }).click();
  await expect(lastMessage(friend)).toContainText('周六去不去？');
  await say(friend, '去！几点？');
  await expect(lastMessage(page)).toContainText('去！几点？');

  await page.context().setOffline(true);
  // This passes offline because the helper looks at the sender's own list: a message has to appear
  // there before it is delivered.
  await say(page, '七点');
  await say(page, '地铁口见');
  await expect(page.getByText('网络断开了，消息会在恢复后自动发出')).toBeVisible();
  await page.context().setOffline(false);
  await expect(lastMessage(friend)).toContainText('地铁口见');
  // Exactly one, as a message that is sent again after the reconnection must not arrive twice.
  await expect(friend.getByRole('listitem').filter({ hasText: '七点' })).toHaveCount(1);

  await friend.goBack();
  await expect(friend.getByRole('button', { name: /地铁口见/ })).toBeVisible();
  await expect(tab).not.toContainText('1');
});

test('unheard voice messages play one after the other', async ({ page }) => {
  await logIn(page, organiser);
  await openChat(page, 'group_party-insurance', '千岛湖两日骑行');
  const unheard = page.getByRole('img', { name: '未听' });
  await expect(unheard).toHaveCount(2);
  await page.getByRole('button', { name: '播放语音，3秒' }).click();
  await expect(unheard).toHaveCount(1);
  // Nobody taps this message. Its button offers to stop because playback went on from the 3-second
  // message to this one.
  const next = page.getByRole('button', { name: '停止语音，8秒' });
  await expect(next).toBeVisible();
  await next.click();
  await expect(next).toHaveCount(0);
  await page.reload();
  // Waits for the messages first: a page that is still loading would have no unheard ones either.
  await expect(page.getByRole('button', { name: '播放语音，3秒' })).toBeVisible();
  await expect(unheard).toHaveCount(0);
});
