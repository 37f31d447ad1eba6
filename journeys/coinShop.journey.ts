/*
 * Walks through the coin shop in a browser: spending coins on food, topping them up, and coping
 * with a lost answer or an unreachable wallet. Each test begins with openShop, so its sums start
 * from the 12.6 coins found there. Goods are bought in a sheet that opens over the shop, and
 * payment happens either in a second browser page or in a frame. Balances are read from the
 * accessible names of buttons, so waiting for such a button also checks the amount.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, misbehave, organiser } from './steps.ts';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const shop = (page: Page) => page.getByRole('dialog', { name: '商城' });
const exchangeSheet = (page: Page, goods: string) => page.getByRole('alertdialog', { name: goods });
/**
 * Names match by substring, but the space before the number and the text after it fence it in: 3
 * matches neither 63 nor 30.
 */
const balanceIn = (place: ReturnType<typeof shop>, coins: number) =>
  place.getByRole('button', { name: `P币余额 ${coins}，充值` });

async function openShop(page: Page): Promise<void> {
  await logIn(page, organiser);
  await page.goto('/my_pet_home_page');
  await page.getByRole('tab', { name: '补给' }).click();
  await button(page, '商城').click();
  // Rounded: with 12.6 coins, a second basket of apples is too expensive.
  await expect(balanceIn(shop(page), 13)).toBeVisible();
}

async function chooseGoods(page: Page, goods: string): Promise<void> {
  await shop(page).getByRole('button', { name: goods }).click();
}

async function payWithAlipay(page: Page): Promise<void> {
  // The wait starts before the click, or the new page could open unheard. Awaiting it here would
  // block, as nothing has opened it yet.
  const opening = page.context().waitForEvent('page');
  await button(page, '立即支付￥6').click();
  const alipay = await opening;
  await alipay.getByRole('button', { name: '确认付款' }).click();
  await expect(alipay.getByText('付款成功')).toBeVisible();
  await alipay.close();
  await button(page, '已完成支付').click();
}

test('a person buys food until the coins are gone, pays for more of them and buys again', async ({
  page,
}) => {
  await openShop(page);
  await chooseGoods(page, '一篮苹果');
  const basket = exchangeSheet(page, '一篮苹果');
  // 12.6 coins pay for one basket at 10, so the limit is 1.
  await basket.getByRole('button', { name: '增加' }).click();
  await expect(page.getByText('最大值为1')).toBeVisible();
  // Zero may stand in the field and gives a price of 0; only pressing the price refuses it. The
  // anchored pattern keeps 0 from matching 10.
  await basket.getByRole('textbox', { name: '数量' }).fill('0');
  await basket.getByRole('button', { name: /^P币 ?0$/ }).click();
  await expect(page.getByText('数量至少为1')).toBeVisible();
  // Unlike zero, a number above the limit is replaced in the field itself.
  await basket.getByRole('textbox', { name: '数量' }).fill('7');
  await expect(basket.getByRole('textbox', { name: '数量' })).toHaveValue('1');
  await basket.getByRole('button', { name: /^P币 ?10$/ }).click();
  await expect(page.getByText('购买成功')).toBeVisible();
  // 12.6 - 10 leaves 2.6, shown as 3.
  await expect(balanceIn(shop(page), 3)).toBeVisible();

  await chooseGoods(page, '一篮苹果');
  await basket.getByRole('button', { name: /^P币 ?10$/ }).click();
  await expect(page.getByText('余额不足')).toBeVisible();
  const recharge = page.getByRole('dialog', { name: '充值P币' });
  // Without the exact match, a balance of 35 would pass as well.
  await expect(recharge.getByText('可用余额3', { exact: true })).toBeVisible();
  await payWithAlipay(page);
  await expect(page.getByText('充值成功')).toBeVisible();
  // The top-up adds 60 coins: 2.6 becomes 62.6, shown as 63.
  await expect(recharge.getByText('可用余额63', { exact: true })).toBeVisible();
  await recharge.getByRole('button', { name: '关闭' }).click();

  await expect(balanceIn(shop(page), 63)).toBeVisible();
  await chooseGoods(page, '一篮苹果');
  // The same button that was refused at 12.6 coins now works; two baskets cost 20 and leave 42.6,
  // shown as 43.
  await basket.getByRole('button', { name: '增加' }).click();
  await basket.getByRole('button', { name: /^P币 ?20$/ }).click();
  await expect(balanceIn(shop(page), 43)).toBeVisible();

  await shop(page).getByRole('button', { name: '关闭' }).click();
  await expect(button(page, '苹果 15个')).toBeVisible();
  await expect(button(page, 'P币余额 43，充值')).toBeVisible();
});

test.describe('on a bad connection', () => {
  test.use({ expectedErrors: /Failed to load resource/ });

  test('a purchase whose answer is lost is not paid twice', async ({ page }) => {
    await openShop(page);
    let exchanges = 0;
    // The order matters: fetch lets the server carry out the purchase, then the wallet is cut off,
    // and only then is the answer dropped. Otherwise the app could learn the outcome from the
    // balance.
    await page.route('**/*.ShelvesService/CreateGoodsExchange', async (route) => {
      exchanges++;
      await route.fetch();
      await misbehave(page, { method: 'GetWallet', unreachable: true });
      await route.abort();
    });
    await chooseGoods(page, '一兜橘子');
    const oranges = exchangeSheet(page, '一兜橘子');
    await oranges.getByRole('button', { name: /^P币 ?10$/ }).click();
    await expect(page.getByText(/还不知道买到没有/)).toBeVisible();
    await oranges.getByRole('button', { name: '关闭' }).click();
    await shop(page).getByRole('button', { name: '关闭' }).click();

    await misbehave(page, null);
    await button(page, '商城').click();
    // The route still counts here, so a repeated exchange of the oranges would raise the number
    // above 1.
    await chooseGoods(page, '一篮苹果');
    await button(page, '核对余额').click();
    await expect(page.getByText('“一兜橘子”已经买到了')).toBeVisible();
    await expect(balanceIn(shop(page), 3)).toBeVisible();
    expect(exchanges).toBe(1);
  });

  test('coins that the page already shows are never called missing', async ({ page }) => {
    await openShop(page);
    await balanceIn(shop(page), 13).click();
    await page.getByRole('radio', { name: '微信支付' }).click();
    await button(page, '立即支付￥6').click();
    // This payment runs in a frame of the same page, so there is no new page to wait for.
    const weChat = page.frameLocator('iframe[title="微信"]');
    await weChat.getByRole('button', { name: '立即支付' }).click();
    await weChat.getByRole('button', { name: '返回 Peltra' }).click();
    await expect(page.getByText('可用余额73', { exact: true })).toBeVisible();
    // The wallet fails only after 73 is on show (12.6 + 60, rounded), so the success message has
    // to rest on the balance already known.
    await misbehave(page, { method: 'GetWallet', unreachable: true });
    await button(page, '已完成支付').click();
    await expect(page.getByText('充值成功')).toBeVisible();
  });
});
