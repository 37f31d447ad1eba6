import { expect, test } from './journey.ts';
import { logIn, member, misbehave, showTab } from './steps.ts';

test.use({ expectedErrors: /status of 500/ });

test('people look back on a workout, their own and those of others, each with its walker', async ({
  page,
}) => {
  await logIn(page, member);
  await showTab(page, '我的');
  await page.getByRole('tab', { name: '运动轨迹' }).click();
  const workout = page.getByRole('button', { name: /公里 \d+:\d\d:\d\d/ }).first();
  const [, kilometres = ''] = (await workout.textContent())?.match(/月\d\d(\d+\.\d\d)公里/) ?? [];
  await misbehave(page, { method: 'GetActivity', status: 500 });
  await workout.click();
  await expect(page.getByRole('heading', { name: '页面加载失败' })).toBeVisible();
  await misbehave(page, null);
  await page.getByRole('button', { name: '刷新' }).click();

  const figures = page.getByRole('region', { name: '运动数据' });
  await expect(figures).toContainText('林小满');
  await expect(figures).toContainText(`+${kilometres}公里`);
  await expect(page.getByText('起', { exact: true })).toBeVisible();
  await expect(page.getByText('终', { exact: true })).toBeVisible();
  await figures.getByRole('button', { name: '更多运动数据' }).click();
  await expect(figures).toContainText('未佩戴幻兽');

  await page.goto('/profile_page?userId=u1001&hasBackButton=true');
  await page.getByRole('tab', { name: '运动轨迹' }).click();
  await workout.click();
  await expect(figures).toContainText('陈屿');
});
