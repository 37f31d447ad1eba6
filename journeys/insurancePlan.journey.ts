/*
 * Opens the insurance plan from the gallery three times: with unreadable clauses, with good ones,
 * and with a failing backend call. Each failure is lifted before the next step, which shows that
 * the plan recovers without reloading the page.
 */
import { expect, test } from './gallery.ts';
import { misbehave } from './steps.ts';

test.use({ expectedErrors: /Failed to load resource/ });

test('the insurance plan is read with its clauses, and without them', async ({ page }) => {
  await page.goto('/gallery?group=insurance');
  const openPlan = () => page.getByRole('button', { name: '保险方案' }).click();
  const picture = page.getByRole('img', { name: '保险方案' });

  // HTML in place of JSON can't be parsed. Only the clauses may suffer from it, not the picture.
  await page.route('**/zhongan.json', (route) => route.fulfill({ body: '<html>' }));
  await openPlan();
  await expect(page.getByText('保险条款没有加载出来')).toBeVisible();
  await expect(picture).toBeVisible();
  await page.getByRole('button', { name: '关闭' }).click();

  await page.unroute('**/zhongan.json');
  await openPlan();
  await page.getByRole('tab', { name: '投保须知' }).click();
  await expect(page.getByText('每位被保险人在同一活动中限投一份')).toBeVisible();
  await page.getByRole('tab', { name: '保险条款' }).click();
  await expect(page.getByRole('button', { name: '点击保险条款查看协议内容' })).toBeVisible();
  await page.getByRole('button', { name: '关闭' }).click();

  await misbehave(page, { method: 'GetInsurancePlanOfCampaign', status: 500 });
  await openPlan();
  const refresh = page.getByRole('button', { name: '刷新' });
  // The failure has to be on the screen before it is lifted, or the first call might still succeed
  // and never offer a refresh.
  await refresh.waitFor();
  await misbehave(page, null);
  await refresh.click();
  await expect(picture).toBeVisible();
});
