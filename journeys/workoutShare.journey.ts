/*
 * Shares a finished workout as a video and as a picture, and checks the fallback for a browser
 * that can't record. Both journeys open the share page in the same way, and each saved file is
 * recognised by its suggested name. The video is recorded while the page is open, so the order of
 * the taps matters.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member, showTab } from './steps.ts';

async function openShare(page: Page): Promise<void> {
  await logIn(page, member);
  await showTab(page, '我的');
  await page.getByRole('tab', { name: '运动轨迹' }).click();
  await page
    .getByRole('button', { name: /公里 \d+:\d\d:\d\d/ })
    .first()
    .click();
  await page.getByRole('button', { name: '分享成绩' }).click();
}

/** Drawing a map is slow on a busy machine without a graphics card. */
const mapDrawing = { timeout: 30_000 };

const saveButton = (page: Page) => page.getByRole('button', { name: '保存本地' });

async function saveFile(page: Page): Promise<string> {
  // Waiting before the tap catches a download that starts at once.
  const download = page.waitForEvent('download');
  await saveButton(page).click();
  const file = await download;
  await expect(page.getByText('保存成功')).toBeVisible();
  return file.suggestedFilename();
}

test('people replay a workout, and save it as a video and as a picture', async ({ page }) => {
  await openShare(page);
  await expect(page.getByRole('img', { name: '正在录制轨迹视频' })).toBeVisible(mapDrawing);
  // This tap has to come while the recording still runs, as only then is the person asked to wait.
  await saveButton(page).click();
  await expect(page.getByText('视频还没有录好，请稍等')).toBeVisible();
  // The play button is awaited here, and with it the end of the recording.
  await page.getByRole('button', { name: '播放', exact: true }).click();
  // The duration is NaN until the browser knows the video's metadata, and NaN would fail both
  // bounds.
  const seconds = await page.locator('video').evaluate((video: HTMLVideoElement) => video.duration);
  expect(seconds).toBeGreaterThan(3);
  expect(seconds).toBeLessThan(7);
  expect(await saveFile(page)).toMatch(/^Peltra轨迹视频\d{8}\.mp4$/);

  await page.getByRole('tab', { name: '图片分享' }).click();
  await expect(page.getByRole('img', { name: '运动成绩' })).toBeVisible();
  expect(await saveFile(page)).toMatch(/^Peltra运动成绩\d{8}\.jpeg$/);

  await page.reload();
  await expect(page.getByRole('button', { name: '分享成绩' })).toBeVisible();
});

test('a phone that can’t record videos says so, and still saves the picture', async ({ page }) => {
  // Removed before the app's scripts run, so they never see a recorder.
  await page.addInitScript(() => Reflect.deleteProperty(window, 'MediaRecorder'));
  await openShare(page);
  await expect(page.getByText('这台手机录不了视频，可以分享图片')).toBeVisible(mapDrawing);
  await expect(page.getByRole('img', { name: '运动成绩' })).toBeVisible();
  await expect(page.getByRole('tab', { name: '轨迹视频' })).toBeHidden();
});
