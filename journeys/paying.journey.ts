/*
 * Buys tickets through the order page and checks that one intention gives one order, whatever
 * happens to taps, answers or the connection. Most tests log in, open an order page and press the
 * button that carries the total, so a matching price in the button's name is itself a check.
 * Failures are made by holding, changing or dropping the answer to a call, often after the backend
 * has already acted on it. Counting the order calls then tells whether the app looked for the
 * existing order or made another.
 */
import { fromBinary, toBinary } from '@bufbuild/protobuf';
import type { Page } from '@playwright/test';
import { JoinCampaignResponseSchema } from '#/proto/gen/peltra/order_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { holdCalls, logIn, member, misbehave, reloadWhileOrdering, touch } from './steps.ts';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const weChat = (page: Page) => page.frameLocator('iframe[title="微信"]');
const wallet = /\/ticket_wallet\?/;

/**
 * The group selects the offer within a post: for 'free-places', group 1 costs 128 and group 2
 * costs 398 for each ticket.
 */
const openOrder = (page: Page, postId: string, group = 1) =>
  page.goto(`/place_order?postId=${postId}&campaignId=${postId}-${group}`);

/** Collects the names of all calls from now on. */
function listCalls(page: Page): string[] {
  const calls: string[] = [];
  page.on('request', (request) => {
    // The last part of the path is the name of the call, so '/api/…/JoinCampaign' is noted as
    // 'JoinCampaign'.
    if (request.url().includes('/api/')) calls.push(request.url().split('/').at(-1) ?? '');
  });
  // The listener goes on adding to this array after the return. Read it only when the steps in
  // question are over.
  return calls;
}

const countOrders = (calls: string[]) => calls.filter((name) => name === 'JoinCampaign').length;

test('a double tap buys once, for the price on the button, and back leads to the campaign', async ({
  page,
}) => {
  await logIn(page, member);
  await page.goto('/post_detail?postId=free-places');
  await button(page, '上车 (¥128.00)').click();
  await page.getByRole('radio', { name: '拎包入住' }).check();
  await button(page, /¥398/).click();
  await button(page, '增加').click();
  await expect(button(page, '增加')).toBeDisabled();

  const calls = listCalls(page);
  // Holding this call keeps the order between the tap and the payment, so that the second tap and
  // the change of the count both fall into that gap.
  const answer = await holdCalls(page, /GetCampaign$/);
  await button(page, '确认支付 ¥796.00').dblclick();
  // Too late: the order has the tickets that were on the button.
  await touch(page.getByLabel('减少'));
  answer();
  await expect(weChat(page).getByText('¥796.00')).toBeVisible();
  await weChat(page).getByRole('button', { name: '立即支付' }).click();
  await weChat(page).getByRole('button', { name: '返回 Peltra' }).click();
  await button(page, '支付成功').click();
  await expect(page).toHaveURL(wallet);
  // Counting waits until the wallet is open, when a second order would have been sent long ago.
  expect(countOrders(calls)).toBe(1);

  // A single step back must skip the order page, which would otherwise offer the purchase again.
  await page.goBack();
  await expect(page).toHaveURL(/\/post_detail\?postId=free-places/);
  await expect(button(page, '上车 (¥128.00)')).toBeVisible();
});

async function openAlipay(page: Page, price: string): Promise<Page> {
  await page.getByRole('radio', { name: '支付宝' }).click();
  // Alipay opens in a page of its own. The wait has to be set up before the tap, and is awaited
  // only after it.
  const opening = page.context().waitForEvent('page');
  await button(page, `确认支付 ¥${price}`).click();
  const alipay = await opening;
  await expect(alipay.getByText(`¥${price}`)).toBeVisible();
  return alipay;
}

test('a person leaves Alipay without paying, and finds the same order later', async ({ page }) => {
  await logIn(page, member);
  await openOrder(page, 'free-places');
  await button(page, '增加').click();
  await (await openAlipay(page, '256.00')).close();
  await button(page, '支付失败').click();
  // The unpaid order already holds two tickets, so the count can't change any more.
  await expect(button(page, '增加')).toBeDisabled();

  await page.goto('/post_detail?postId=free-places');
  await button(page, /去支付/).click();
  // The total of 2 × 128 comes from the order, as this visit to the page chose no count.
  await expect(button(page, '确认支付 ¥256.00')).toBeVisible();
});

test('a payment is known, although the phone has closed the app meanwhile', async ({ page }) => {
  await logIn(page, member);
  await openOrder(page, 'unpaid');
  const alipay = await openAlipay(page, '59.00');
  await alipay.getByRole('button', { name: '确认付款' }).click();
  await expect(alipay.getByText('付款成功')).toBeVisible();
  // The reload drops what the page had in memory, so it must learn of the payment anew.
  await page.reload();
  await button(page, '已支付，查看车票').click();
  await expect(page).toHaveURL(wallet);
});

test('a free campaign needs no payment, and nobody leaves before its ticket is there', async ({
  page,
}) => {
  await logIn(page, member);
  await openOrder(page, 'imperial-street');
  await expect(page.getByRole('radiogroup', { name: '支付方式' })).toHaveCount(0);
  const answer = await holdCalls(page, /JoinCampaign$/);
  await button(page, '确认支付 ¥0.00').click();
  // The order call is still held here, so going back is refused with a message until the answer
  // arrives.
  await button(page, '返回').click();
  await expect(page.getByText('还在提交，请稍等')).toBeVisible();
  answer();
  await expect(page.getByText('购买成功')).toBeVisible();
  await expect(page).toHaveURL(wallet);
});

test('a reload before the answer gives no second free ticket', async ({ page }) => {
  await logIn(page, member);
  await openOrder(page, 'imperial-street');
  // Listening starts before the reload and lasts through it, so the tap before and the tap after
  // are counted together.
  const calls = listCalls(page);
  const pay = button(page, '确认支付 ¥0.00');
  await reloadWhileOrdering(page, () => pay.click());
  await pay.click();
  await expect(page.getByText('购买成功')).toBeVisible();
  expect(countOrders(calls)).toBe(1);
});

test('nothing is paid when the backend asks for no payment, although its order looks unpaid', async ({
  page,
}) => {
  await logIn(page, member);
  await page.route('**/JoinCampaign', async (route) => {
    // The request really reaches the backend and makes an order. Just the answer is changed on its
    // way back, so the unpaid order in it contradicts the flag.
    const body = await (await route.fetch()).body();
    const answer = fromBinary(JoinCampaignResponseSchema, body);
    answer.skipPay = true;
    await route.fulfill({ body: Buffer.from(toBinary(JoinCampaignResponseSchema, answer)) });
  });
  await openOrder(page, 'free-places');
  await button(page, '确认支付 ¥128.00').click();
  await expect(page.getByText('购买成功')).toBeVisible();
  await expect(page).toHaveURL(wallet);
});

test('a place on the waiting list has its own terms, which need consent', async ({ page }) => {
  await logIn(page, member);
  await openOrder(page, 'waiting-list');
  await expect(page.getByText('候补规则')).toBeVisible();
  // The first tap only brings up the consent. The order goes on when the box is checked and the
  // button is tapped again.
  await button(page, '确认支付 ¥258.00').click();
  await expect(page.getByText('由于本活动特殊性，勾选后授权主理人查看手机号')).toBeVisible();
  await page.getByRole('checkbox').click();
  await button(page, '确认支付 ¥258.00').click();
  await weChat(page).getByRole('button', { name: '立即支付' }).click();
  await weChat(page).getByRole('button', { name: '返回 Peltra' }).click();
  await button(page, '支付成功').click();
  await expect(page).toHaveURL(wallet);
});

test.describe('when something goes wrong', () => {
  test.use({ expectedErrors: /Failed to load resource/ });

  test('an order is found and paid when its answer was lost', async ({ page }) => {
    await logIn(page, member);
    await openOrder(page, 'free-places');
    let orders = 0;
    await page.route('**/JoinCampaign', async (route) => {
      orders++;
      // The backend makes the order before the answer is dropped. Aborting without this fetch
      // would test a lost request instead of a lost answer.
      await route.fetch();
      await route.abort();
    });
    await button(page, '确认支付 ¥128.00').click();
    await expect(weChat(page).getByText('¥128.00')).toBeVisible();
    await weChat(page).getByRole('button', { name: '关闭' }).click();
    await button(page, '支付失败').click();
    await expect(page.getByText('订单已生成')).toBeVisible();
    // The payment for 128 opened although no answer came, and still one order was sent: the app
    // found the existing one.
    expect(orders).toBe(1);
  });

  test('the choice is kept without a connection, and no second order is made afterwards', async ({
    page,
  }) => {
    await logIn(page, member);
    await openOrder(page, 'free-places');
    await button(page, '增加').click();
    await page.route('**/JoinCampaign', async (route) => {
      // The order matters: the backend must have the order before it becomes unreachable. Unlike
      // in the test above, the app then can't look for it, and has to ask for another try.
      await route.fetch();
      await misbehave(page, { unreachable: true });
      await route.abort();
    });
    await button(page, '确认支付 ¥256.00').click();
    await expect(page.getByText('网络不太好，还没有付款，请再试一次')).toBeVisible();

    await misbehave(page, null);
    // Listening starts after the lost order, so zero means that the second tap sent none and paid
    // for the existing one.
    const calls = listCalls(page);
    await button(page, '确认支付 ¥256.00').click();
    await expect(weChat(page).getByText('¥256.00')).toBeVisible();
    expect(countOrders(calls)).toBe(0);
  });

  test('an order made elsewhere is shown before it is paid', async ({ page }) => {
    await logIn(page, member);
    await openOrder(page, 'free-places', 2);
    // The page must have loaded its offer before the other order is made, so that its price is out
    // of date at the tap.
    await expect(page.getByText('剩余2张')).toBeVisible();

    // A page of the same context shares the login, so the order made there belongs to the same
    // person.
    const friend = await page.context().newPage();
    await openOrder(friend, 'free-places', 2);
    await friend.getByRole('button', { name: '增加' }).click();
    await friend.getByRole('button', { name: '确认支付 ¥796.00' }).click();
    await expect(weChat(friend).getByText('¥796.00')).toBeVisible();

    // One ticket for 398 was chosen here, but the existing order has two for 796. The page has to
    // show the new total and wait for another tap, not charge it at once.
    await button(page, '确认支付 ¥398.00').click();
    await expect(page.getByText('金额有变化，请确认后再支付')).toBeVisible();
    await expect(button(page, '确认支付 ¥796.00')).toBeVisible();
  });

  test('a person who is too late for the last place is asked before joining the waiting list', async ({
    page,
    sandbox,
  }) => {
    await logIn(page, member);
    await misbehave(page, { method: 'GetCampaign', status: 500 });
    await openOrder(page, 'free-places', 2);
    await expect(page.getByText('页面加载失败')).toBeVisible();
    await misbehave(page, null);
    await button(page, '刷新').click();
    await expect(page.getByText('剩余2张')).toBeVisible();

    // Another person takes both remaining tickets by calling the backend directly, so the open
    // page still believes that 2 are left.
    const { sessionId } = await enterSandbox(sandbox.url, '13800000003');
    const purchase = { campaignId: 'free-places-2', ticket: { count: 2 } };
    await clientOf(sandbox.url, PeltraService, sessionId).callJoinCampaign(purchase);

    await button(page, '确认支付 ¥398.00').click();
    await expect(page.getByText('剩余名额不足')).toBeVisible();
    await expect(page.getByText('候补规则')).toBeVisible();
    // The first tap discovered the shortage and switched the page to the waiting list. Calls are
    // listed from here, so zero proves that the second tap asks before it orders.
    const calls = listCalls(page);
    await button(page, '确认支付 ¥398.00').click();
    await expect(page.getByText('确定候补上车吗?')).toBeVisible();
    await button(page, '取消').click();
    expect(countOrders(calls)).toBe(0);
  });

  test('the tap after a failure finds an order that another phone has made meanwhile', async ({
    page,
    sandbox,
  }) => {
    await logIn(page, member);
    await openOrder(page, 'imperial-street');
    const pay = button(page, '确认支付 ¥0.00');
    await expect(pay).toBeVisible();
    // This is a new session of the same member, so the order counts as their own and not as a
    // rival's.
    const { sessionId } = await enterSandbox(sandbox.url, member);
    const purchase = { campaignId: 'imperial-street-1', ticket: { count: 1 } };
    await clientOf(sandbox.url, PeltraService, sessionId).callJoinCampaign(purchase);

    // Only the first lookup of the order fails. The next tap must look again, and not rely on the
    // failed answer or order blindly.
    await page.route('**/GetOrderInfo', (route) => route.abort(), { times: 1 });
    await pay.click();
    await expect(page.getByText('网络不太好，还没有付款，请再试一次')).toBeVisible();
    await pay.click();
    await expect(page.getByText('你刚才已经报名了，车票在票夹里')).toBeVisible();
  });
});
