/*
 * Follows an order that needs insured people and answers to the organiser's questions, from the
 * campaign to the ticket. The tests interrupt it at awkward moments with reloads, cancellations,
 * lost calls and an order from elsewhere, and then check which answers and people the order ends
 * up with. Answers exist as drafts on the phone and as submitted ones with an order, and the label
 * of the questionnaire button tells the state: 已填写 when submitted, 去编辑 when they need another
 * look. Backend sessions of the same person stand in for other devices and read what has arrived.
 */
import type { Page } from '@playwright/test';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { QuestionnaireService } from '#/proto/gen/questionnaire_pb';
import { clientOf, logIn as logInToBackend } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { takePhoto } from './media.ts';
import { holdCalls, logIn, pageInFront, reloadWhileOrdering, touch } from './steps.ts';

/** 许知夏, who has no identities yet. */
const newcomer = '13957100005';

/**
 * A string has to match the whole name, so that 确定 doesn't find 确定（已选1人）. A pattern may match a
 * part of it.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' });

/**
 * The button's text also holds the state of the answers, which the tests read from it.
 */
const campQuestions = (page: Page) => button(page, /填写报名信息收集表/);
const foodField = (page: Page) => page.getByRole('textbox', { name: /忌口/ });

/** Opens the order page of a camp, and submits the answers that its organiser requires. */
async function answerCampQuestions(page: Page, food: string): Promise<void> {
  await page.goto('/place_order?postId=bamboo-camp&campaignId=bamboo-camp-2');
  await campQuestions(page).click();
  await foodField(page).fill(food);
  await page.getByRole('radio', { name: /自己一顶/ }).click();
  // The listener has to exist before the tap, because the chooser can open at once.
  const chooser = page.waitForEvent('filechooser');
  await button(page, '添加图片').click();
  await (await chooser).setFiles(await takePhoto(page, 64, 48));
  // Submitting waits until the picture is shown in the form.
  await expect(button(page, '第1张图片')).toBeVisible();
  await button(page, '提交').click();
  // Callers can rely on being back on the order page with submitted answers.
  await expect(campQuestions(page)).toContainText('已填写');
}

test('a person answers the questions of a campaign, names the insured and gets the ticket', async ({
  page,
  sandbox,
}) => {
  await logIn(page, newcomer);
  await page.goto('/post_detail?postId=tonglu-stream');
  await page.getByRole('contentinfo').getByRole('button', { name: /^上车/ }).click();
  await page.getByRole('dialog', { name: '上车' }).getByRole('button', { name: /¥288/ }).click();
  await page.getByRole('checkbox', { name: /授权主理人查看手机号/ }).click();
  const pay = button(page, '确认支付 ¥288.00');
  // What is missing is asked for one at a time: first the people, and the questionnaire only after
  // they are chosen.
  await pay.click();
  await expect(page.getByText('请先选择报名人')).toBeVisible();

  await test.step('choose the insured people', async () => {
    await button(page, '选择报名人').click();
    await button(page, '新增报名人').click();
    await page.getByLabel('姓名').fill('方小舟');
    await page.getByLabel('身份证号').fill('330106199003070014');
    await button(page, '确定').click();
    await expect(page.getByRole('checkbox', { name: /方小舟/ })).toBeVisible();
    // The new person has to come back after a reload, and can still be chosen then.
    await page.reload();
    await page.getByRole('checkbox', { name: /方小舟/ }).check();
    await button(page, '确定（已选1人）').click();
  });
  // A reload clears this consent, so it is given again after each one. The click toggles the box,
  // so an extra one would withdraw it.
  await page.getByRole('checkbox', { name: /授权主理人查看手机号/ }).click();
  await pay.click();
  await expect(page.getByText('请先填写问卷')).toBeVisible();

  await test.step('answer the questions of the organiser', async () => {
    await button(page, /填写报名信息收集表/).click();
    await page.getByRole('textbox', { name: /紧急联系人/ }).fill('方妈妈 13900000000');
    await page.getByRole('radio', { name: /会一点/ }).click();
    await page.getByRole('textbox', { name: /身高和鞋码/ }).fill('170，40 码');
    await page.getByRole('radio', { name: /没有$/ }).click();
    const chooser = page.waitForEvent('filechooser');
    await button(page, '添加图片').click();
    await (await chooser).setFiles(await takePhoto(page, 64, 48));
    await expect(button(page, '第1张图片')).toBeVisible();
    // Reloads before submitting: the draft has to survive with its picture, and is complete enough
    // to be submitted afterwards.
    await page.reload();
    await expect(button(page, '第1张图片')).toBeVisible();
    await button(page, '提交').click();
  });
  await expect(page.getByText('已填写')).toBeVisible();

  await page.reload();
  await expect(page.getByText('（已选1人）')).toBeVisible();
  await page.getByRole('checkbox', { name: /授权主理人查看手机号/ }).click();
  // Holding this call opens a gap between the tap and the order, in which the choice can still be
  // touched. The hold has to start before the tap, and `answer()` ends it.
  const answer = await holdCalls(page, /GetCampaign$/);
  await pay.click();
  // Too late: the order insures the people who were chosen at the tap.
  await touch(page.getByLabel('不选方小舟'));
  answer();
  // The frame is looked up anew at each use, so this also serves the second order after the
  // reloads.
  const weChat = page.frameLocator('iframe[title="微信"]');

  await test.step('cancel the order, and order again without another question', async () => {
    await weChat.getByRole('button', { name: '关闭' }).click();
    await button(page, '支付失败').click();
    await page.reload();
    await expect(page.getByText('订单已生成')).toBeVisible();
    const { sessionId } = await logInToBackend(sandbox.url, newcomer);
    const bundleId = new URL(page.url()).searchParams.get('orderId') ?? '';
    // Cancels behind the page's back. The page learns of it only from the next reload, and then
    // offers to order again.
    await clientOf(sandbox.url, PeltraService, sessionId).callCancelBundleOrder({ bundleId });
    await page.reload();
    await button(page, '订单已关闭，重新报名').click();
    // Still one person: the late touch during the first order has changed nothing, and the
    // cancellation hasn't either.
    await expect(page.getByText('（已选1人）')).toBeVisible();
    await expect(page.getByText('已填写')).toBeVisible();
  });

  await test.step('reload before the order is answered, again before its payment, and pay it', async () => {
    await page.getByRole('checkbox', { name: /授权主理人查看手机号/ }).click();
    await reloadWhileOrdering(page, () => pay.click());
    // Needs at least one character after the equals sign, so an empty `orderId=` isn't enough. The
    // reloaded page has to find the order whose answer it missed.
    await page.waitForURL(/orderId=[^&]/);
    await page.reload();
    await page.getByRole('checkbox', { name: /授权主理人查看手机号/ }).click();
    await pay.click();
  });
  await weChat.getByRole('button', { name: '立即支付' }).click();
  await weChat.getByRole('button', { name: '返回 Peltra' }).click();
  await button(page, '支付成功').click();

  const ticket = page.getByRole('article').filter({ hasText: '桐庐芦茨湾' });
  await expect(ticket).toContainText('方小舟已保障');
  await ticket.getByRole('button', { name: '更多操作' }).click();
  await button(page, '填写问卷').click();
  // The answers have travelled from the order page to the ticket's own questionnaire.
  await expect(page.getByRole('textbox', { name: /身高和鞋码/ })).toHaveValue('170，40 码');
});

test('submitted answers reach an order from another phone, although the app was closed during the payment', async ({
  page,
  sandbox,
}) => {
  await logIn(page, newcomer);
  await answerCampQuestions(page, '花生');
  const questions = campQuestions(page);
  const food = foodField(page);

  // The order must not get the old answers after a correction that isn't submitted.
  await questions.click();
  await food.fill('花生和虾');
  await button(page, '返回').click();
  // The unsubmitted correction takes the questionnaire back to 去编辑, until it is submitted again.
  await expect(questions).toContainText('去编辑');
  await questions.click();
  await button(page, '提交').click();
  await expect(questions).toContainText('已填写');

  const { sessionId } = await logInToBackend(sandbox.url, newcomer);
  // Orders two places with the same account while the page still offers one.
  const { participantId } = await clientOf(sandbox.url, PeltraService, sessionId).callJoinCampaign({
    campaignId: 'bamboo-camp-2',
    ticket: { count: 2 },
  });
  // The first tap finds the existing order, and the button changes to its price, 2 × 168 = 336.
  // The second tap pays that.
  await button(page, '确认支付 ¥168.00').click();
  await button(page, '确认支付 ¥336.00').click();
  const weChat = page.frameLocator('iframe[title="微信"]');
  await weChat.getByRole('button', { name: '立即支付' }).click();
  // The payment is done once this button appears. The reload then replaces the tap on it, so the
  // app never gets the usual return.
  await expect(weChat.getByRole('button', { name: '返回 Peltra' })).toBeVisible();
  await page.reload();
  await button(page, '已支付，查看车票').click();
  await expect(page).toHaveURL(/\/ticket_wallet/);

  const questionnaires = clientOf(sandbox.url, QuestionnaireService, sessionId);
  const request = {
    questionnaireId: 'questionnaire-camp',
    choice: { case: 'participantView' as const, value: { participantId } },
  };
  // Polls, as the answers may arrive after the wallet has opened. They have to belong to the
  // participant of the other phone's order.
  await expect
    .poll(async () => {
      const { questionnaire } = await questionnaires.callGetQuestionnaire(request);
      return questionnaire?.fields[0]?.choice.value;
    })
    .toMatchObject({ answer: '花生和虾' });
});

test('answers that are corrected in the wallet before the payment are never replaced by the older ones', async ({
  page,
}) => {
  await logIn(page, newcomer);
  await answerCampQuestions(page, '花生');
  const food = foodField(page);

  // The phone closes the app before the answers are sent, and they don't arrive after its next start either.
  const weChat = page.frameLocator('iframe[title="微信"]');
  const sendAnswers = '**/UpdateQuestionnaireOfParticipant';
  // A handler that neither continues nor aborts leaves the call pending. It stays in place for the
  // rest of the test, so these answers never reach the backend from here.
  await page.route(sendAnswers, () => {});
  const sending = page.waitForRequest(sendAnswers);
  await button(page, '确认支付 ¥168.00').click();
  // Proves that the app has tried to send before the reload cuts it off. The same is awaited after
  // the reload.
  await sending;
  await expect(weChat.getByRole('button', { name: '立即支付' })).toBeVisible();
  const sendingAgain = page.waitForRequest(sendAnswers);
  await page.reload();
  await sendingAgain;
  await button(page, '要改数量，请先到票夹取消支付').click();
  const ticket = page.getByRole('article').filter({ hasText: '安吉大竹海' });
  await ticket.getByRole('button', { name: '更多操作' }).click();
  await button(page, '填写问卷').click();
  // The answers were never received, yet the wallet shows them, so they come from the phone.
  await expect(food).toHaveValue('花生');
  await food.fill('花生和虾');
  await button(page, '返回').click();
  // The search is limited to the wallet, since the questionnaire's page has a 返回 too.
  await pageInFront(page, '票夹').getByRole('button', { name: '返回' }).click();

  await button(page, '确认支付 ¥168.00').click();
  await weChat.getByRole('button', { name: '立即支付' }).click();
  await weChat.getByRole('button', { name: '返回 Peltra' }).click();
  await button(page, '支付成功').click();
  // The older answers were still waiting to be sent when the correction was made, and must not
  // overwrite it after the payment.
  await expect(food).toHaveValue('花生和虾');
});

test('the next order gets the newest answers after a cancellation, and none unseen after a payment', async ({
  page,
}) => {
  await logIn(page, newcomer);
  await answerCampQuestions(page, '花生');
  // Starts the payment and leaves without paying, so an unpaid order remains.
  const closeWeChat = async () => {
    await button(page, '确认支付 ¥168.00').click();
    await page.frameLocator('iframe[title="微信"]').getByRole('button', { name: '关闭' }).click();
  };
  const ticket = page.getByRole('article').filter({ hasText: '安吉大竹海' });
  const menu = ticket.getByRole('button', { name: '更多操作' });
  // Makes one round: order, correct the answers in the wallet, cancel, and return to the order
  // page. `before` checks what the new order was given, and `leave` decides whether the correction
  // is submitted or stays a draft.
  const correctAndCancel = async (before: string, after: string, leave: '提交' | '返回') => {
    await closeWeChat();
    await button(page, '支付失败').click();
    await button(page, '要改数量，请先到票夹取消支付').click();
    await menu.click();
    await button(page, '填写问卷').click();
    await expect(foodField(page)).toHaveValue(before);
    await foodField(page).fill(after);
    await button(page, leave).click();
    await menu.click();
    await button(page, '取消支付').click();
    await button(page, '确定').click();
    await page.goto('/place_order?postId=bamboo-camp&campaignId=bamboo-camp-2');
  };
  // The second round begins by expecting 花生和虾, so the correction of the first, cancelled order
  // must have reached the next one.
  await correctAndCancel('花生', '花生和虾', '提交');
  await expect(campQuestions(page)).toContainText('已填写');
  // Corrections that aren't submitted need another look.
  await correctAndCancel('花生和虾', '花生、虾和蟹', '返回');
  await expect(campQuestions(page)).toContainText('去编辑');
  await campQuestions(page).click();
  await expect(foodField(page)).toHaveValue('花生、虾和蟹');
  await button(page, '提交').click();

  await closeWeChat();
  // The backend hears of the payment later.
  await button(page, '支付成功').click();
  // Waits for the wallet before leaving it, so that the app has dealt with the payment's end.
  await expect(ticket).toBeVisible();
  // Another group of the same camp. After a payment the known answers aren't taken as submitted;
  // the person has to look at them first.
  await page.goto('/place_order?postId=bamboo-camp&campaignId=bamboo-camp-1');
  await expect(campQuestions(page)).toContainText('去编辑');
});
