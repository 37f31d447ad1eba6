/*
 * Changes campaigns while somebody else is editing, reading or buying them, and checks what each
 * side gets to see. Most set-up goes straight to the backend through `clientOf`, so that a change
 * happens behind the back of an open page. The tests about moved starts share `publish`, which
 * returns the ids along with functions to move or call off the campaign. Times are counted from
 * the moment of the run, so no test depends on a calendar day.
 */
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import type { Page } from '@playwright/test';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { days, hours } from '../sandbox/world/time.ts';
import { expect, test } from './journey.ts';
import { logIn, member, organiser } from './steps.ts';

test.use({ expectedErrors: /Failed to load resource/ });

/** A manager of the organiser's club, who acts for his own club. */
const helper = '13800000004';

/**
 * The dot stands for the weekday, which depends on the day of the run: both " 周六 09:30-14:00" and
 * " 周日 09:30-14:00" match.
 */
const newTime = / 周. 09:30-14:00$/;

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const titleField = (page: Page) => page.getByRole('textbox', { name: '活动标题' });
/**
 * Saving uses a button of the same name as the one that opens the editor in `openEditor`.
 */
const save = (page: Page) => button(page, '编辑活动').click();

async function openEditor(page: Page, postId: string): Promise<void> {
  await page.goto(`/post_detail?postId=${postId}`);
  await button(page, '管理').click();
  await button(page, '编辑活动').click();
  await expect(titleField(page)).toBeVisible();
}

async function enter(page: Page, group: string, row: string, figures: string): Promise<void> {
  await page.getByRole('region', { name: group }).getByRole('button', { name: row }).click();
  const keypad = page.getByRole('dialog');
  // Presses one key for each character, so "20" is 2 and then 0. The exact name keeps a figure
  // from matching a button that merely contains it.
  for (const figure of figures) {
    await keypad.getByRole('button', { name: figure, exact: true }).click();
  }
  await button(page, '确定').click();
  // The next step may need a button behind the keypad, so wait until it is gone.
  await expect(keypad).toHaveCount(0);
}

test('changes of two organisers at the same time are both kept, once', async ({
  page,
  openPhone,
}) => {
  test.slow();
  const other = await openPhone(helper);
  await logIn(page, organiser);
  await openEditor(page, 'jiuxi-1');
  // Both editors open before either saves, so the organiser who saves last works from a state
  // without the other's change.
  await openEditor(other, 'jiuxi-1');

  await button(other, '活动时间').click();
  await other.getByRole('spinbutton', { name: '时', exact: true }).press('ArrowDown');
  await button(other, '下一步').click();
  await button(other, '确定').click();
  await expect(other.getByRole('dialog')).toHaveCount(0);
  await save(other);
  await expect(other.getByRole('heading', { name: /^九溪烟树/ })).toBeVisible();
  await expect(other.getByText(newTime)).toBeVisible();

  await titleField(page).fill('九溪烟树 · 雨后再走一遍');
  await button(page, '收起键盘').click();
  await button(page, '新增分组').click();
  await enter(page, '第三组', '活动人数', '7');
  await enter(page, '第三组', '活动价格', '20');
  // The backend carries out the first update, but the page is told that the network failed. Saving
  // again therefore sends a group that is already stored. `times: 1` lets that second request
  // through.
  await page.route(
    /UpdatePost$/,
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await save(page);
  await expect(page.getByText('网络连接失败')).toBeVisible();
  // Changes the price between the two saves, so the second isn't a mere repetition of the first.
  await enter(page, '第三组', '活动价格', '5');
  await save(page);

  await expect(page.getByRole('heading', { name: '九溪烟树 · 雨后再走一遍' })).toBeVisible();
  // This editor was opened before the other organiser saved a new time, and must not have put the
  // old one back.
  await expect(page.getByText(newTime)).toBeVisible();
  await expect(button(page, /^第三组/)).toHaveCount(1);
});

test('of a closed, an open and a future group, the open one is sold', async ({ page, sandbox }) => {
  const { sessionId } = await enterSandbox(sandbox.url, organiser);
  const club = clientOf(sandbox.url, PeltraService, sessionId, 'c101');
  // An existing campaign lends its pictures, tags and place to the new one.
  const { post } = await club.callGetCampaign({ postId: 'jiuxi-1' });
  const now = Date.now();
  const start = now + days(6);
  // Both offsets are days from now, negative ones in the past: -3 to -1 is closed, 3 to 5 is yet
  // to open, and -1 to 3 is open. The open group comes last in the list below, so choosing simply
  // the first would fail. Quitting ends 24 hours before a start in 6 days, thus 5 days from now.
  const groupOf = (groupName: string, price: string, opensIn: number, closesIn: number) => ({
    groupName,
    perParticipantPrice: { value: price },
    maxParticipantCount: 10,
    startJoinTime: timestampFromMs(now + days(opensIn)),
    joinDeadline: timestampFromMs(now + days(closesIn)),
    quitDeadline: timestampFromMs(start - hours(24)),
  });
  const { campaignBaseInfo } = await club.callCreateCampaignV2({
    title: '早鸟、平价和最后几席',
    content: '各卖各的时间。',
    mediaObjectIds: post?.images.map(({ id }) => id) ?? [],
    tagIds: post?.tagIds ?? [],
    placeChoice: { case: 'userProvided', value: post?.poi ?? {} },
    kindChoice: { case: 'normal', value: {} },
    startTime: timestampFromMs(start),
    endTime: timestampFromMs(start + hours(4)),
    groups: [
      groupOf('早鸟', '30', -3, -1),
      groupOf('最后几席', '90', 3, 5),
      groupOf('平价', '60', -1, 3),
    ],
  });

  await logIn(page, member);
  await page.goto(`/post_detail?postId=${campaignBaseInfo?.postId}`);
  // The button already names the price of the open group, neither the 30 of the closed one nor the
  // 90 of the future one.
  await button(page, '上车 (¥60.00)').click();
  const sheet = page.getByRole('dialog', { name: '上车' });
  const groups = sheet.getByRole('radio');
  await expect(groups).toHaveCount(3);
  await expect(sheet.getByRole('radio', { disabled: false })).toHaveCount(1);
  await expect(sheet.getByRole('radio', { name: '平价' })).toBeChecked();
  await expect(sheet.getByText(/^报名开始时间/)).toHaveCount(1);
  await sheet.getByRole('button', { name: /^上车/ }).click();
  await expect(button(page, '确认支付 ¥60.00')).toBeVisible();
});

/** Publishes a campaign of 60 yuan, whose start can be moved. */
async function publish(url: string, start: number) {
  const { sessionId } = await enterSandbox(url, organiser);
  const club = clientOf(url, PeltraService, sessionId, 'c101');
  const { post } = await club.callGetCampaign({ postId: 'jiuxi-1' });
  const pictureIds = post?.images.map(({ id }) => id) ?? [];
  const place = post?.poi ?? {};
  // Creating and moving share this text and the length of four hours, so a move changes nothing
  // but times.
  const describe = (time: number) => ({
    title: '早一天出发',
    content: '天气不等人。',
    tagIds: post?.tagIds ?? [],
    startTime: timestampFromMs(time),
    endTime: timestampFromMs(time + hours(4)),
  });
  // The deadlines hang on the start: people can join until then, and quit until 48 hours before.
  // Moving the start moves both.
  const groupOf = (time: number) => ({
    groupName: '一组',
    perParticipantPrice: { value: '60' },
    maxParticipantCount: 10,
    joinDeadline: timestampFromMs(time),
    quitDeadline: timestampFromMs(time - hours(48)),
    refundPolicy: { items: [{ hoursBefore: 48, refundPercent: 50 }] },
  });
  const { campaignBaseInfo } = await club.callCreateCampaignV2({
    ...describe(start),
    mediaObjectIds: pictureIds,
    placeChoice: { case: 'userProvided', value: place },
    kindChoice: { case: 'normal', value: {} },
    groups: [groupOf(start)],
  });
  const { postId = '', campaignId = '' } = campaignBaseInfo ?? {};
  // An update names the pictures and the place differently from a creation, and finds the group by
  // its campaign id. Leaving out the group would move the start without its deadlines.
  const moveTo = (time: number) =>
    club.callUpdatePost({
      id: postId,
      postUpdate: {
        ...describe(time),
        imageObjectIds: pictureIds,
        choice: { case: 'tencent', value: place },
      },
      updates: [{ id: campaignId, group: groupOf(time) }],
    });
  const callOff = () => club.callCloseCampaign({ campaignId });
  return { postId, campaignId, moveTo, callOff };
}

test('an earlier start takes no refund from those who have signed up', async ({
  page,
  sandbox,
}) => {
  const start = Date.now() + days(6);
  const { postId, campaignId, moveTo } = await publish(sandbox.url, start);

  await logIn(page, member);
  await page.goto(`/place_order?postId=${postId}&campaignId=${campaignId}`);
  // A locator looks anew at each use, so this one also reads the table after the reload.
  const lastFullRefund = page.getByRole('row', { name: '100%' }).getByRole('cell').first();
  // Must be read before `moveTo`, as it is what the buyer was promised under the first start.
  const promised = (await lastFullRefund.textContent()) ?? '';
  const { sessionId: buyer } = await enterSandbox(sandbox.url, member);
  const peltra = clientOf(sandbox.url, PeltraService, buyer);
  // Orders through the backend, so the open page learns of the order only when it is reloaded.
  const { orderId } = await peltra.callJoinCampaign({ campaignId, ticket: { count: 1 } });
  // The start moves from 6 days ahead to 5, and the group's quit deadline from 4 days ahead to 3.
  // The order made before must keep its earlier promise.
  await moveTo(start - days(1));

  await page.reload();
  await expect(button(page, '确认支付 ¥60.00')).toBeVisible();
  await expect(page.getByText('订单已生成')).toBeVisible();
  await expect(lastFullRefund).toHaveText(promised);
  await page.request.post('/pages/payment', { data: JSON.stringify({ orderId }) });
  await page.goto('/ticket_wallet');
  await page
    .getByRole('listitem')
    .filter({ hasText: '早一天出发' })
    .getByRole('button', { name: '更多' })
    .click();
  await button(page, '下车').click();
  await expect(page.getByText(`${promised}申请退款，退款比例100%`)).toBeVisible();
});

test('nobody pays for another day than they have read, also with hasty taps', async ({
  page,
  sandbox,
}) => {
  const start = Date.now() + days(6);
  const { postId, moveTo, callOff } = await publish(sandbox.url, start);
  await logIn(page, member);
  const news = page.getByRole('alertdialog', { name: '活动有变化' });
  await page.goto(`/post_detail?postId=${postId}`);
  const join = button(page, '上车 (¥60.00)');
  await expect(join).toBeVisible();
  // The page has been read with the old start and isn't told of the move, so the change has to
  // come up on the way to the order.
  await moveTo(start - days(1));
  await join.click();
  await page.getByRole('dialog').getByRole('button', { name: /^上车/ }).click();
  await expect(news).toBeVisible();
  await button(page, '知道了').click();
  // The closing dialog still covers the button.
  await expect(page.getByText('知道了')).toHaveCount(0);
  const pay = button(page, '确认支付 ¥60.00');
  await expect(pay).toBeVisible();
  // Keeps the place of the button, because a click on the locator would wait until nothing covers
  // it. The mouse hits whatever lies there, as a hasty finger does.
  const { x, y, width, height } = (await pay.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  const tap = () => page.mouse.click(x + width / 2, y + height / 2);

  // The start is now one day ahead, so the quit deadline of 48 hours before it is already a day
  // past.
  await moveTo(start - days(5));
  await tap();
  await expect(news).toBeVisible();
  // This second tap lands while the news is open, and must not count as consent to the new day.
  await tap();
  await button(page, '知道了').click();
  await expect(page.getByText('订单已生成')).toHaveCount(0);

  await pay.click();
  await page.frameLocator('iframe[title="微信"]').getByRole('button', { name: '关闭' }).click();
  await button(page, '支付失败').click();
  // Called off after a payment was begun and given up, so the next tap on the same button has to
  // find out.
  await callOff();
  await pay.click();
  await expect(button(page, '活动已取消')).toBeDisabled();
});
