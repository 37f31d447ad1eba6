/*
 * Checks how an organiser confirms the log-in of a web page by scanning its code with the phone.
 * `openScanner` logs in and opens the scanner, and the tests then differ in what the camera may
 * do: it is allowed from the start, or refused and allowed later. The last test skips the scanner
 * and opens the confirmation by its address, which must not work.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, organiser, showTab } from './steps.ts';
import { wholeBrowser } from './wholeBrowser.ts';

test.use({ expectedErrors: /status of 400/, launchOptions: wholeBrowser });

async function openScanner(page: Page): Promise<void> {
  await logIn(page, organiser);
  await showTab(page, '我的');
  await page.getByRole('button', { name: '扫一扫' }).click();
}

test('an organiser logs in a web page by a screenshot, after the camera has seen an expired code', async ({
  page,
  context,
}) => {
  // Granted before the scanner opens, so the camera starts and finds a code without further taps.
  await context.grantPermissions(['camera']);
  await openScanner(page);
  await page.getByRole('button', { name: '确认登录' }).click();
  await expect(page.getByText('二维码已失效')).toBeVisible();
  await page.getByRole('button', { name: '返回' }).click();

  const web = await context.newPage();
  await web.goto('/pages/login.html');
  await expect(web.getByText('请用 Peltra 扫码登录')).toBeVisible();
  // The output folder belongs to this test, so tests that run in parallel don't overwrite each
  // other's picture.
  const screenshot = test.info().outputPath('screenshot.png');
  await web.screenshot({ path: screenshot });

  await page.bringToFront();
  // Listening starts before the tap, as the event could otherwise pass unnoticed. The promise is
  // awaited after the tap.
  const picker = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '从相册选择' }).click();
  await (await picker).setFiles(screenshot);
  await page.getByRole('button', { name: '确认登录' }).click();
  await expect(page.getByText('去管理你的活动吧~')).toBeVisible();
  await expect(page.getByRole('button', { name: '扫一扫' })).toBeVisible();
  await expect(web.getByText('陈屿，你已登录')).toBeVisible();
});

test('a person who has refused the camera reads how to allow it', async ({ page, context }) => {
  await openScanner(page);
  const question = page.getByRole('alertdialog', { name: '开启相机访问' });
  const agree = question.getByRole('button', { name: '立即开启' });
  const openCamera = page.getByRole('button', { name: '开启相机' });

  await page.getByRole('button', { name: '关闭' }).click();
  await openCamera.click();
  await agree.click();
  // Waits until the first attempt to open the camera has ended. The second tap must come after the
  // refusal to get the other question.
  await expect(openCamera).toHaveAttribute('aria-busy', 'false');
  await openCamera.click();
  await expect(question).toContainText('请在"设置-权限"允许访问您的相机');
  await agree.click();
  await expect(page.getByText('怎样开启相机')).toBeVisible();

  // The permission arrives while the instructions are still open. Closing them must be enough to
  // start the camera and find the code.
  await context.grantPermissions(['camera']);
  await page.getByRole('button', { name: '知道了' }).click();
  await expect(page.getByText('即将登录Peltra账号')).toBeVisible();
});

test('a link from outside can’t open the confirmation', async ({ page }) => {
  await logIn(page, organiser);
  await page.goto('/unauth/scanLoginConfirm?token=peltra%3A%2F%2Flogin%3Ftoken%3Dstranger');
  await expect(page.getByRole('navigation')).toBeVisible();
  // Once the navigation is visible the app has settled on its main page, so the missing text is no
  // matter of loading.
  await expect(page.getByText('即将登录Peltra账号')).toHaveCount(0);
});
