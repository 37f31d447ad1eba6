/*
 * Walks through the permissions that a workout needs, as they are granted, refused or explained,
 * and through the log files that workouts leave. Browser features are replaced by init scripts,
 * which have to be added before the log-in loads the app. Permissions are granted through the
 * browser context while a dialog or a setting is open, like a person who changes them in the
 * phone's settings. The last journey writes log files into the browser's storage and reads them in
 * the app.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member, openSettings, showTab } from './steps.ts';
import { useFirstRoute } from './walk.ts';

const setting = (page: Page, name: string) => page.getByRole('region', { name });

const refuseSteps = (page: Page) =>
  page.addInitScript(() => {
    // Safari on iOS asks for motion data through this static method. The answer here is always a
    // refusal, on each page that loads.
    Object.assign(DeviceMotionEvent, { requestPermission: async () => 'denied' });
  });

test('a person grants the missing permissions, and then starts a workout', async ({
  page,
  context,
}) => {
  test.slow();
  await refuseSteps(page);
  const place = { latitude: 30.2489, longitude: 120.14, accuracy: 5 };
  // A position alone grants nothing: without the permission the app still can't read it.
  await context.setGeolocation(place);
  await logIn(page, member);
  await showTab(page, '路线');
  await useFirstRoute(page);

  const go = page.getByRole('button', { name: 'GO!', exact: true });
  await go.click();
  const allowPosition = page
    .getByRole('dialog', { name: '开启位置权限' })
    .getByRole('button', { name: '去设置' });
  // The dialog has to be open before the permission is granted, or GO! might never ask for it.
  await allowPosition.waitFor();
  await context.grantPermissions(['geolocation']);
  await allowPosition.click();
  await page
    .getByRole('dialog', { name: '开启运动与健身' })
    .getByRole('button', { name: '去设置' })
    .click();
  await page.getByRole('button', { name: '知道了' }).click();

  // The step counter is still refused, yet the workout starts: only the position is indispensable.
  await go.click();
  await expect(page.getByRole('button', { name: '暂停' })).toBeVisible();

  // Null makes the position unavailable while the permission stays granted, as when a phone loses
  // its signal.
  await context.setGeolocation(null);
  const lost = page.getByText('收不到位置');
  await expect(lost).toBeVisible();
  await context.setGeolocation(place);
  await expect(lost).toBeHidden();
});

test('a person allows the position in the settings, and refuses the step counter', async ({
  page,
  context,
}) => {
  await refuseSteps(page);
  await logIn(page, member);
  await openSettings(page);
  await page.getByRole('button', { name: '运动权限设置' }).click();

  const location = setting(page, '位置权限');
  const allow = location.getByRole('button', { name: '设置' });
  // Waiting for the button proves that the permission was missing before it is granted.
  await allow.waitFor();
  await context.grantPermissions(['geolocation']);
  await allow.click();
  await expect(location.getByText('已开启')).toBeVisible();

  const steps = setting(page, '运动与健身');
  await steps.getByRole('button', { name: '设置' }).click();
  await expect(page.getByText('怎样开启运动与健身')).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  // The button stays, because reading the instructions doesn't change the refusal.
  await expect(steps.getByRole('button', { name: '设置' })).toBeVisible();
});

test('a person reads how to keep the app running on a phone that stops apps', async ({ page }) => {
  await page.addInitScript(() => {
    const getHighEntropyValues = async () => ({ platform: 'Android', model: 'M2012K11AC' });
    // The property has only a getter, so a plain assignment would not replace it. Defining it on
    // the navigator itself hides the original.
    Object.defineProperty(navigator, 'userAgentData', { value: { getHighEntropyValues } });
  });
  await logIn(page, member);
  await openSettings(page);
  await page.getByRole('button', { name: '运动权限设置' }).click();
  await setting(page, '省电模式设置').getByRole('button').click();
  await page.getByRole('listitem').first().waitFor();
  // The instructions must also open from their address alone, without the steps that led there.
  await page.reload();
  await expect(page.getByRole('heading', { name: '设置省电模式自启动权限' })).toBeVisible();
  await expect(page.getByRole('listitem')).toHaveCount(2);
});

/** Creates log files like those of workouts. */
async function writeLogs(): Promise<void> {
  // The browser runs this function, so it may use only what exists there and nothing from the
  // scope of the journeys.
  const root = await navigator.storage.getDirectory();
  const logs = await root.getDirectoryHandle('together', { create: true });
  const logging = await logs.getDirectoryHandle('logging', { create: true });
  for (const name of ['upload', 'location']) {
    const folder = await logging.getDirectoryHandle(name, { create: true });
    for (const day of [1, 2, 3, 4, 5]) {
      const entry = await folder.getFileHandle(`2026-03-0${day}`, { create: true });
      const stream = await entry.createWritable();
      await stream.write('first\nsecond\n');
      // What was written reaches the file only when the stream is closed.
      await stream.close();
    }
  }
}

test('a developer reads the logs of the latest workouts', async ({ page }) => {
  await logIn(page, member);
  // Runs after the log-in, since this storage belongs to the origin of the open page and the app
  // must find the files there.
  await page.evaluate(writeLogs);
  await showTab(page, '路线');
  await openSettings(page);
  await page.getByRole('button', { name: '个人资料' }).click();
  const logs = page.getByRole('button', { name: '查看一起日志' });
  // On a busy machine, the taps can be too slow to count as one series.
  await expect(async () => {
    await page.getByText('基本信息', { exact: true }).click({ clickCount: 6 });
    // A short wait, so that a series of taps that didn't count is soon repeated.
    await expect(logs).toBeVisible({ timeout: 500 });
  }).toPass();
  await logs.click();

  await page.getByRole('button', { name: 'logging' }).click();
  const days = page.getByRole('button', { name: /^20\d\d-/ });
  await page.getByRole('button', { name: 'location' }).click();
  // The days written run from 03-01 to 03-05. The list ends with 03-02 and still has five entries,
  // so the oldest has made way for one that writeLogs didn't create.
  await expect(days.last()).toContainText('2026-03-02');
  await expect(days).toHaveCount(5);
  await page.getByRole('button', { name: '返回' }).click();

  const folder = page.getByRole('button', { name: 'upload' });
  await folder.click();
  const file = page.getByRole('button', { name: '2026-03-05' });
  // The two lines have 5 and 6 letters, and each ends with a line break: 5 + 1 + 6 + 1 = 13 bytes.
  await expect(file).toContainText('(13.00 B)');
  await file.click();
  // The latest line comes first, and the break at the end of the file adds no empty item.
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveText(['second', 'first']);
  await page.goBack();

  // The first step back closed the file; this one leaves the folder.
  await page.goBack();
  await expect(folder).toBeVisible();
  await page.getByRole('button', { name: '返回' }).click();
  await page.getByRole('button', { name: '返回' }).click();
  await expect(page.getByRole('button', { name: '查看一起日志' })).toBeVisible();
});
