import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member, openSettings } from './steps.ts';

const setting = (page: Page, name: string) => page.getByRole('region', { name });

test('a person allows what a workout needs, and refuses to have their steps counted', async ({
  page,
  context,
}) => {
  await page.addInitScript(() => {
    Object.assign(DeviceMotionEvent, { requestPermission: async () => 'denied' });
  });
  await logIn(page, member);
  await openSettings(page);
  await page.getByRole('button', { name: '运动权限设置' }).click();

  const location = setting(page, '位置权限');
  const allow = location.getByRole('button', { name: '设置' });
  await allow.waitFor();
  await context.grantPermissions(['geolocation']);
  await allow.click();
  await expect(location.getByText('已开启')).toBeVisible();

  const steps = setting(page, '运动与健身');
  await steps.getByRole('button', { name: '设置' }).click();
  await expect(page.getByText('怎样开启运动与健身')).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  await expect(steps.getByRole('button', { name: '设置' })).toBeVisible();
});

test('a person reads how to keep the app alive on a phone whose maker stops apps', async ({
  page,
}) => {
  await page.addInitScript(() => {
    const getHighEntropyValues = async () => ({ platform: 'Android', model: 'M2012K11AC' });
    Object.defineProperty(navigator, 'userAgentData', { value: { getHighEntropyValues } });
  });
  await logIn(page, member);
  await openSettings(page);
  await page.getByRole('button', { name: '运动权限设置' }).click();
  await setting(page, '省电模式设置').getByRole('button').click();
  await expect(page.getByRole('heading', { name: '设置省电模式自启动权限' })).toBeVisible();
  await expect(page.getByRole('listitem')).toHaveCount(2);
});

/** As a workout leaves it. */
async function writeLog(): Promise<void> {
  const root = await navigator.storage.getDirectory();
  const logs = await root.getDirectoryHandle('together', { create: true });
  const folder = await logs.getDirectoryHandle('upload', { create: true });
  const entry = await folder.getFileHandle('2026-03-05', { create: true });
  const stream = await entry.createWritable();
  await stream.write('first\nsecond\n');
  await stream.close();
}

test('a developer reads what a workout has logged', async ({ page }) => {
  await logIn(page, member);
  await page.evaluate(writeLog);
  await openSettings(page);
  await page.getByRole('button', { name: '个人资料' }).click();
  await page.getByText('基本信息', { exact: true }).click({ clickCount: 6 });
  await page.getByRole('button', { name: '查看一起日志' }).click();

  const folder = page.getByRole('button', { name: 'upload' });
  await folder.click();
  const file = page.getByRole('button', { name: '2026-03-05' });
  await expect(file).toContainText('(13.00 B)');
  await file.click();
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveText(['second', 'first']);
  await page.goBack();

  await page.goBack();
  await expect(folder).toBeVisible();
  await page.getByRole('button', { name: '返回' }).click();
  await expect(page.getByRole('button', { name: '查看一起日志' })).toBeVisible();
});
