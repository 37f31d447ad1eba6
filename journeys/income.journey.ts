/*
 * Follows an organiser’s money from the monthly overview to a withdrawal, and checks above all
 * that no sum is withdrawn twice. Each withdrawal is judged from two sides: the balance on the
 * page, compared in whole fen, and the number of ApplySettle calls that the browser sent. The
 * balance is therefore read, and the watch started, before the button is tapped. Other journeys
 * change the balance behind the page’s back or lose an answer on its way.
 */
import type { Page } from '@playwright/test';
import { MerchantService } from '#/proto/gen/peltra/merchant_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { logIn, misbehave, organiser, showTab } from './steps.ts';

test.use({ expectedErrors: /Failed to load resource/ });

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });
const overview = (page: Page) => page.getByRole('region', { name: '收入总览' });
const sheet = (page: Page) => page.getByRole('dialog', { name: '立即提现' });

async function openEarnings(page: Page): Promise<void> {
  await logIn(page, organiser);
  await showTab(page, '我的');
  await button(page, /一共赚了￥.*查看明细/).click();
}

/** In fen. */
async function readBalance(page: Page): Promise<number> {
  const text = await overview(page).getByText(/^￥/).innerText();
  // Rounds because 1.15 * 100 gives 114.99999999999999. A text with a thousands separator would
  // become NaN.
  return Math.round(Number(text.replace('￥', '')) * 100);
}

async function enterAmount(page: Page, amount: string): Promise<void> {
  await page.getByRole('textbox', { name: '设置提现金额' }).fill(amount);
  await button(page, '完成').click();
}

/**
 * ArrowUp goes to the value before. In January the year goes back by one instead, and the month
 * moves down from 1 to 12.
 */
async function turnToLastMonth(page: Page, isJanuary: boolean): Promise<void> {
  const month = page.getByRole('spinbutton', { name: '月' });
  if (!isJanuary) return month.press('ArrowUp');
  await page.getByRole('spinbutton', { name: '年' }).press('ArrowUp');
  for (let number = 2; number <= 12; number++) {
    await month.press('ArrowDown');
    // Waits for each month to arrive, so that no key press gets lost while the wheel still turns.
    await expect(month).toHaveAttribute('aria-valuenow', String(number));
  }
}

/**
 * The returned array keeps growing while the page sends calls, so it can be checked at the end.
 */
function watchWithdrawals(page: Page): string[] {
  const calls: string[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/ApplySettle')) calls.push(request.url());
  });
  return calls;
}

test('an organiser looks through the months and withdraws a part of the money', async ({
  page,
}) => {
  await openEarnings(page);
  const campaigns = button(page, /实收款/);
  // Matches 05月 as well as 2024-12, since the label may carry a year.
  const label = button(page, /^(\d{4}-)?\d\d月?$/);
  const thisMonth = await label.innerText();
  await label.click();
  // Cancelling has to keep the month, even though the wheels were open.
  await button(page, '取消').click();
  await expect(label).toHaveText(thisMonth);
  await label.click();
  await turnToLastMonth(page, thisMonth === '01月');
  await button(page, '确定').click();
  await expect(label).not.toHaveText(thisMonth);
  await campaigns.first().click();
  await expect(page.getByRole('region', { name: '本场实收' })).toContainText('服务费扣除');
  await expect(page.getByText('已签到 已入账').first()).toBeVisible();
  await page.goBack();
  await expect(label).not.toHaveText(thisMonth);

  const before = await readBalance(page);
  const calls = watchWithdrawals(page);
  await button(page, '立即提现').click();
  await sheet(page).getByRole('button', { name: '提现金额' }).click();
  // Number would read this as 100, but the app should accept only a plainly written amount.
  await enterAmount(page, '1e2');
  await expect(page.getByText('请输入合法金额')).toBeVisible();
  // One fen too much: a balance of 50000 gives 500.01.
  await enterAmount(page, ((before + 1) / 100).toFixed(2));
  await expect(page.getByText('不能超过可提现金额')).toBeVisible();
  await enterAmount(page, '100.5');
  // Two quick taps, of which only one may reach the backend, as the count below shows.
  await sheet(page).getByRole('button', { name: '立即提现' }).dblclick();
  await expect(page.getByText('提现成功')).toBeVisible();
  await expect(sheet(page)).toHaveCount(0);
  await expect.poll(() => readBalance(page)).toBe(before - 10_050);
  expect(calls).toHaveLength(1);

  await button(page, '提现记录').click();
  await expect(page.getByRole('listitem').first()).toContainText('提现到银行卡(尾号8816)-100.50');
});

test('a double tap never withdraws another sum than the one that was read', async ({
  page,
  sandbox,
}) => {
  await openEarnings(page);
  const before = await readBalance(page);
  await button(page, '立即提现').click();
  const { sessionId } = await enterSandbox(sandbox.url, organiser);
  const colleague = clientOf(sandbox.url, MerchantService, sessionId, 'c101');
  // Takes 100 yuan while the sheet is open, so the sheet still offers a sum that the balance no
  // longer covers.
  await colleague.callApplySettle({ amt: { value: '100' } });

  const calls = watchWithdrawals(page);
  const withdraw = sheet(page).getByRole('button', { name: '立即提现' });
  await withdraw.click();
  await expect(page.getByText('不能超过可提现金额')).toBeVisible();
  await expect(sheet(page)).toContainText(((before - 10_000) / 100).toFixed(2));
  // The second half of a double tap.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  await withdraw.click();
  await expect(page.getByText('提现成功')).toBeVisible();
  // One call was refused and one succeeded. The second half of the double tap sent none.
  expect(calls).toHaveLength(2);
});

test('a total that fails to load says so, and a withdrawal without an answer is sent once', async ({
  page,
}) => {
  await openEarnings(page);
  await misbehave(page, { method: 'OperateStatsTotal', status: 500 });
  await page.reload();
  await expect(overview(page)).toContainText('收入没有读取到');
  // A total that is unknown must not look like an empty account.
  await expect(overview(page)).not.toContainText('0.00');
  await misbehave(page, null);
  await overview(page).getByRole('button', { name: '重试' }).click();
  await expect(overview(page)).toContainText('当前可提现金额');

  const before = await readBalance(page);
  const calls = watchWithdrawals(page);
  await button(page, '立即提现').click();
  await sheet(page).getByRole('button', { name: '提现金额' }).click();
  await enterAmount(page, '200');
  // The bank gets the request, but its answer is lost, and the balance fails to load at first.
  await page.route('**/*.MerchantService/ApplySettle', async (route) => {
    // Passes the request on, so the money is really withdrawn. Only the answer is dropped by the
    // abort below.
    await route.fetch();
    await misbehave(page, { method: 'OperateStatsTotal', unreachable: true });
    await route.abort();
  });
  await sheet(page).getByRole('button', { name: '立即提现' }).click();
  // The app’s own check of the balance has to fail first. If the calls worked again earlier, it
  // could succeed before the reload.
  await expect(button(page, '核对余额')).toHaveAttribute('aria-busy', 'false');
  await misbehave(page, null);
  await page.reload();
  await button(page, '立即提现').click();
  // The open withdrawal has to survive the reload with its amount.
  await expect(sheet(page)).toContainText('200.00');
  await button(page, '核对余额').click();
  await expect(page.getByText('提现成功')).toBeVisible();
  await expect.poll(() => readBalance(page)).toBe(before - 20_000);
  // Checking the balance settles the matter without a second request, so 200 yuan are gone only
  // once.
  expect(calls).toHaveLength(1);
});
