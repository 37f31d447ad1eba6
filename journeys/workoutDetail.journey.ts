/*
 * Follows workouts from the list on a profile to their detail page, for the person's own, those of
 * somebody else and one that exists only on the phone. Figures read from the list are compared
 * with those of the detail page. Faults of the server and of the map tiles are switched on just
 * before the step that meets them and lifted before the retry.
 */
import { drawLegs } from '../sandbox/walker/madeWalk.ts';
import { expect, test } from './journey.ts';
import { logIn, member, misbehave, showTab } from './steps.ts';
import { carryAlong, passTime, useFirstRoute } from './walk.ts';

test.use({
  permissions: ['geolocation', 'accelerometer', 'gyroscope'],
  expectedErrors: /status of 500|ERR_FAILED/,
});

test('people open their own workouts and those of others, each with its owner', async ({
  page,
}) => {
  await logIn(page, member);
  await showTab(page, '我的');
  await page.getByRole('tab', { name: '运动轨迹' }).click();
  // The locator is evaluated anew at each use, so later it finds the first workout on another
  // person's profile.
  const workout = page.getByRole('button', { name: /公里 \d+:\d\d:\d\d/ }).first();
  // The text runs the date and the distance together: from 03月053.21公里 the pattern skips 05 as the
  // day and keeps 3.21. Without a match the value is empty and the detail page would have to show
  // +公里.
  const [, kilometres = ''] = (await workout.textContent())?.match(/月\d\d(\d+\.\d\d)公里/) ?? [];
  // The list is already loaded, so the fault hits only the detail page.
  await misbehave(page, { method: 'GetActivity', status: 500 });
  await workout.click();
  await expect(page.getByRole('heading', { name: '页面加载失败' })).toBeVisible();
  await misbehave(page, null);
  await page.getByRole('button', { name: '刷新' }).click();

  const figures = page.getByRole('region', { name: '运动数据' });
  await expect(figures).toContainText('林小满');
  // The figures count up during the animation, which is slow on a busy machine.
  await expect(figures).toContainText(`+${kilometres}公里`, { timeout: 30_000 });
  // Exact, as a single character could also be part of longer texts.
  await expect(page.getByText('起', { exact: true })).toBeVisible();
  await expect(page.getByText('终', { exact: true })).toBeVisible();
  await figures.getByRole('button', { name: '更多运动数据' }).click();
  await expect(figures).toContainText('未佩戴幻兽');

  await page.goBack();
  await page
    .getByRole('button', { name: /公里 \d+:\d\d:\d\d/ })
    .nth(3)
    .click();
  await expect(page.getByRole('img', { name: '遇到石头' })).toBeVisible({ timeout: 30_000 });
  await figures.getByRole('button', { name: '更多运动数据' }).click();
  await expect(figures).toContainText(/幻兽经验\+\d+幻兽活力\+1遇到幻兽\+2/);

  await page.goto('/profile_page?userId=u1001&hasBackButton=true');
  await page.getByRole('tab', { name: '运动轨迹' }).click();
  // Aborted tiles make the browser log ERR_FAILED, which is among the expected errors.
  await page.route('**/map/tiles/**', (route) => route.abort());
  await workout.click();
  await expect(figures).toContainText('陈屿');
  const trouble = page.getByRole('button', { name: /地图没有打开/ });
  await trouble.waitFor();
  await page.unroute('**/map/tiles/**');
  // The button can vanish between the look and the tap. The short timeout then ends the tap after
  // a second instead of the 40 seconds of the configuration, and the block starts over.
  await expect(async () => {
    // The map also opens by itself when it moves to the track.
    if (await trouble.isVisible()) await trouble.click({ timeout: 1000 });
    await expect(page.locator('[aria-busy="false"]:has(canvas)')).toBeVisible();
    await expect(trouble).toHaveCount(0);
  }).toPass();
});

test('a workout that can’t be uploaded is shown on the profile until it can', async ({ page }) => {
  test.slow();
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.clock.install();
  await logIn(page, member);
  await carryAlong(page, { line: drawLegs([120.14, 30.2489], [[40, 9000]]), speed: 2 });
  await misbehave(page, { method: 'UploadLocalActivity', status: 500 });
  await showTab(page, '路线');
  await useFirstRoute(page);
  await tap('GO!');
  await expect(page.getByRole('button', { name: '暂停', exact: true })).toBeVisible();
  // 60 seconds at 2 metres a second are 120 metres, so the figures below begin with 0.1.
  await passTime(page, 60);
  await tap('暂停');
  await tap('结束');
  await tap('确定结束');
  await expect(page.getByRole('region', { name: '运动数据' })).toContainText(
    /林小满.*\+0\.1\d公里/,
  );
  await expect(page.getByText('终', { exact: true })).toBeVisible();

  await page.goBack();
  await showTab(page, '我的');
  await page.getByRole('tab', { name: '运动轨迹' }).click();
  // The space before the number keeps a distance such as 10.12 from matching.
  const workout = page.getByRole('button', { name: / 0\.1\d公里/ });
  await expect(workout).toHaveCount(1);
  await tap('上传轨迹');
  await expect(page.getByText('没有上传成功，请稍后重试')).toBeVisible();
  // A failed attempt neither removes the workout nor adds a second one.
  await expect(workout).toHaveCount(1);
  await misbehave(page, null);
  // Nobody taps the upload button after this. It must disappear by itself, with the workout still
  // listed once.
  await page.reload();
  await page.getByRole('tab', { name: '运动轨迹' }).click();
  await expect(page.getByRole('button', { name: '上传轨迹' })).toHaveCount(0);
  await expect(workout).toHaveCount(1);
});
