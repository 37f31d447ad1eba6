/*
 * Buys a paid edition for clubs in the browser, first time and as a renewal, with WeChat or
 * Alipay. The two helpers that choose a payment press the given buy button, confirm the price and
 * stop at the payment page: a frame inside the page for WeChat, a window of its own for Alipay.
 * From there a test pays, closes the page unpaid or both in turn, and then presses the button that
 * reports the payment. What counts in the end is what the club's pages show and offer afterwards.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, showTab } from './steps.ts';

/**
 * The frame is looked up anew at each use, so this may be called before WeChat's page is there.
 */
const weChat = (page: Page) => page.frameLocator('iframe[title="微信"]');
/**
 * A string also matches part of a name: '专业版' fits '升级俱乐部专业版' as well. A click needs exactly one
 * match, so pass a regular expression or make sure that the longer button is gone.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const plan = (page: Page, name: string) => page.getByRole('radio', { name });

/** Stops at the payment page of WeChat. */
async function chooseWeChat(page: Page, buyButton: string, price: string): Promise<void> {
  // No method is picked here, so WeChat has to be the one already selected.
  await button(page, buyButton).click();
  await button(page, `确认支付 ￥${price}`).click();
  await expect(weChat(page).getByText(/专业版 · /)).toBeVisible();
}

/** Returns the window with the payment page of Alipay. */
async function chooseAlipay(page: Page, buyButton: string, price: string): Promise<Page> {
  await button(page, buyButton).click();
  await page.getByRole('radio', { name: '支付宝' }).click();
  // The wait starts before the click, or a window that opens at once would be missed. It isn't
  // awaited yet, since nothing opens until the click.
  const opening = page.context().waitForEvent('page');
  await button(page, `确认支付 ￥${price}`).click();
  return opening;
}

async function payInWeChat(page: Page): Promise<void> {
  await weChat(page).getByRole('button', { name: '立即支付' }).click();
  await weChat(page).getByRole('button', { name: '返回 Peltra' }).click();
  // Closing WeChat's page isn't enough: the app goes on after this button.
  await button(page, '已完成支付').click();
}

test('a founder reads what the edition brings, buys it for the club, and has it at once', async ({
  page,
}) => {
  await logIn(page, '13957100035');
  await page.goto('/club_page_v2?clubID=c102&scene=');
  await button(page, /升级俱乐部专业版/).click();
  await button(page, '权益对比').click();
  await expect(page.getByRole('img', { name: '基础版和专业版的权益对比' })).toBeVisible();
  await button(page, '升级专业版').click();

  await plan(page, '季度会员').click();
  // Without the ticked box this press brings only a message. The helper below presses the same
  // button again.
  await button(page, '立即开通专业版').click();
  await expect(page.getByText('请勾选协议')).toBeVisible();
  await page.getByRole('checkbox').check();
  await chooseWeChat(page, '立即开通专业版', '99');
  await payInWeChat(page);
  await expect(page.getByText('专业版已开通')).toBeVisible();
  await expect(page).toHaveURL(/club_page_v2/);
  await expect(button(page, /升级俱乐部专业版/)).toHaveCount(0);

  // Works only because the check above has seen the upgrade button disappear, whose name contains
  // this one.
  await button(page, '专业版').click();
  await expect(page.getByText(/有效期至\d{4}\.\d\d\.\d\d/)).toBeVisible();
  await expect(button(page, '续费专业版')).toBeVisible();
});

test('a renewal that is left unpaid never counts, and the same order is paid later', async ({
  page,
}) => {
  // Three attempts follow: WeChat closed unpaid, Alipay closed unpaid, Alipay paid. They must
  // share one order, so counting starts before the first.
  let orders = 0;
  page.on('request', (request) => {
    if (request.url().endsWith('/CreatePlanOrder')) orders++;
  });
  await logIn(page, '13800000003');
  await showTab(page, '我的');
  await button(page, '立即续费').click();
  const sheet = page.getByRole('dialog', { name: '开通专业版' });
  await sheet.getByRole('checkbox').check();
  await chooseWeChat(page, '升级专业版', '299');
  await weChat(page).getByRole('button', { name: '关闭' }).click();
  // Claims a payment that was never made, which must not renew anything.
  await button(page, '已完成支付').click();
  await expect(page.getByText('还没有收到付款，请稍后再看')).toBeVisible();

  // The inner await yields the window, and the outer one waits until it is closed.
  await (await chooseAlipay(page, '升级专业版', '299')).close();
  await expect(button(page, '已完成支付')).toBeVisible();
  // Going back removes only the question about the payment. The sheet below stays open for the
  // next attempt.
  await page.goBack();
  await expect(button(page, '已完成支付')).toHaveCount(0);
  await expect(sheet).toBeVisible();

  const alipay = await chooseAlipay(page, '升级专业版', '299');
  await alipay.getByRole('button', { name: '确认付款' }).click();
  await expect(alipay.getByText('付款成功')).toBeVisible();
  await alipay.close();
  await button(page, '已完成支付').click();
  await expect(page.getByText('续费成功')).toBeVisible();
  await expect(sheet).toHaveCount(0);
  expect(orders).toBe(1);
});

test('the income page of a club sells it the edition, and then no longer offers it', async ({
  page,
}) => {
  // He acts for the club that he only manages, and opens the one that he has founded.
  await logIn(page, '13800000004');
  await page.goto('/operate_stats_page?clubId=c104');
  await button(page, /升级俱乐部专业版/).click();
  await page.getByRole('checkbox').check();
  await chooseWeChat(page, '立即开通专业版', '299');
  await payInWeChat(page);
  await expect(page.getByText('专业版已开通')).toBeVisible();
  await expect(page.getByRole('heading', { name: '我赚到的' })).toBeVisible();
  await expect(button(page, /升级俱乐部专业版/)).toHaveCount(0);
  // Loads the club afresh, so the edition must come from the backend and not from what the income
  // page remembers.
  await page.goto('/club_page_v2?clubID=c104&scene=');
  await expect(button(page, '专业版')).toBeVisible();
});
