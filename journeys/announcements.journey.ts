/*
 * Lets two other accounts write to a member whose page pretends to be hidden, and checks the
 * notification of each message and where a tap on it leads. Each round writes through
 * `awaitAnnouncement`, reads the notifications from the service worker's registration, taps one
 * inside the worker and checks the address. The second round starts in the chat that the first has
 * opened, so their order matters.
 */
import type { BrowserContext, Page } from '@playwright/test';
import { openTestPhone } from '../sandbox/chat/testPhone.ts';
import { expect, test } from './journey.ts';
import { conversations, logIn, member, organiser, showTab } from './steps.ts';
import { wholeBrowser } from './wholeBrowser.ts';

const friendOf = '13800000004';

test.use({ serviceWorkers: 'allow', launchOptions: wholeBrowser });

/** Headless browsers don't show notifications, so send the event of the tap. */
async function tapOnNotification(context: BrowserContext): Promise<void> {
  // Without a service worker nothing is tapped and nothing throws; the test then fails at the
  // address it expects next.
  await context.serviceWorkers()[0]?.evaluate(async () => {
    const worker = self as unknown as { registration: ServiceWorkerRegistration };
    const [notification] = await worker.registration.getNotifications();
    // A plain `Event` has no `waitUntil`, so a handler that calls it would throw without this
    // stub. The stub waits for nothing, so callers must wait for the effects of the tap.
    const tap = Object.assign(new Event('notificationclick'), { notification, waitUntil() {} });
    self.dispatchEvent(tap);
  });
}

/** `getNotifications` drops a notification that is just being shown, so wait until it is there. */
async function awaitAnnouncement(page: Page, write: () => Promise<unknown>): Promise<void> {
  await page.evaluate(() => {
    const { prototype } = ServiceWorkerRegistration;
    const { showNotification } = prototype;
    // Replaces the method for one call. The original goes back first, or the call inside would end
    // up here again without end.
    prototype.showNotification = async function (...announced) {
      prototype.showNotification = showNotification;
      await this.showNotification(...announced);
      console.debug('announced');
    };
  });
  // Listen before writing, or a quick notification could be announced before anyone waits for it.
  const isAnnounced = page.waitForEvent('console', (message) => message.text() === 'announced');
  await write();
  await isAnnounced;
}

test('shows notifications while the app is hidden, and a tap opens the chat', async ({
  page,
  context,
  sandbox,
}) => {
  await context.grantPermissions(['notifications']);
  await logIn(page, member);
  await showTab(page, '消息');
  await expect(conversations(page).first()).toBeVisible();
  await expect(page.getByText('开启推送通知')).toHaveCount(0);
  await page.waitForFunction(() => navigator.serviceWorker.controller);

  const { userId } = await openTestPhone(sandbox.url, member);
  const friendsPhone = await openTestPhone(sandbox.url, friendOf);
  const organisersPhone = await openTestPhone(sandbox.url, organiser);
  // The property on the document itself hides the one of its prototype. Loading the page anew
  // would undo this.
  await page.evaluate(() =>
    Object.defineProperty(document, 'visibilityState', { get: () => 'hidden' }),
  );
  const listAnnounced = () =>
    page.evaluate(async () => {
      const registration = await navigator.serviceWorker.ready;
      const notifications = await registration.getNotifications();
      return notifications.map(({ title, body }) => `${title}: ${body}`);
    });

  await awaitAnnouncement(page, () => friendsPhone.write('1', `c2c_${userId}`, '周六去爬山吗？'));
  expect(await listAnnounced()).toEqual(['周野: 周六去爬山吗？']);
  await tapOnNotification(context);
  await expect(page).toHaveURL(new RegExp(`chat_room.*${friendsPhone.userId}`));
  await expect.poll(listAnnounced).toEqual([]);

  // The new chat replaces the open one: back leads to the list.
  await awaitAnnouncement(page, () => organisersPhone.write('1', `c2c_${userId}`, '明天见'));
  expect(await listAnnounced()).toEqual(['陈屿: 明天见']);
  await tapOnNotification(context);
  await expect(page).toHaveURL(new RegExp(`chat_room.*${organisersPhone.userId}`));
  await page.goBack();
  await expect(conversations(page).first()).toContainText('明天见');
  await expect(page).toHaveURL(/tabIndex=2/);
});
