/*
 * Fills in forms about a route while uploads, calls and answers are held back, broken off or
 * refused, and checks that nothing typed is lost and nothing is sent twice. The page shows what
 * the person sees. For the reports and the photos of a correction, a second client signed in as
 * somebody else asks the sandbox what really arrived. Holds are set up before the click that
 * causes the call, and their release functions decide the order in which things finish.
 */
import type { Locator, Page } from '@playwright/test';
import { RouteService } from '#/proto/gen/route_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { expect, test } from './journey.ts';
import { takePhoto } from './media.ts';
import { holdCalls, logIn, member, misbehave, organiser } from './steps.ts';

test.use({ expectedErrors: /Failed to load resource/ });

const routeId = 'jiuxi';

/**
 * Playwright ignores exact for a regular expression, so patterns need their own ^ and $ to match a
 * whole name.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });

async function addPhoto(page: Page, photo: string): Promise<void> {
  // The wait starts before the click so that the event isn't missed. The pattern below fits both
  // labels of the button, 添加 and 添加照片.
  const chooser = page.waitForEvent('filechooser');
  await button(page, /^添加(照片)?$/).click();
  await (await chooser).setFiles(photo);
}

/** Returns the text field. */
async function beginReport(page: Page): Promise<Locator> {
  await logIn(page, member);
  await page.goto(`/route_detail_page?routeId=${routeId}`);
  await button(page, '提供情报').click();
  return page.getByRole('textbox', { name: '情报' });
}

/** Returns a client of another person, to read the route's reports. */
async function readRoute(url: string) {
  const { sessionId } = await enterSandbox(url, organiser);
  return clientOf(url, RouteService, sessionId);
}

test('a report waits on the page until it can be sent, and arrives once', async ({
  page,
  sandbox,
}) => {
  const text = await beginReport(page);
  const submit = button(page, '提交');
  // Two spaces count as no text, so the report can't be submitted yet.
  await text.fill('  ');
  await expect(submit).toBeDisabled();
  await text.fill('小桥断了，从上面绕');
  await button(page, '4星').click();

  await button(page, '地点 添加地点').click();
  await page.getByRole('textbox', { name: '搜索地点' }).fill('龙井村口');
  await page.getByRole('list', { name: '搜索结果' }).getByRole('button').first().click();
  await button(page, '确定').click();

  // Only the first upload is aborted; the retry further down meets the hold instead.
  await page.route('**/objects/**', (route) => route.abort(), { times: 1 });
  await addPhoto(page, await takePhoto(page, 400, 300));
  await expect(button(page, '第1个附件，上传失败，点击重试')).toBeVisible();
  await submit.click();
  await expect(page.getByText('有照片没传上去，点它重试或者删掉')).toBeVisible();
  // Keeps the second upload unfinished, so that the report is submitted while its photo is still
  // on the way.
  const release = await holdCalls(page, /\/objects\//, { times: 1 });
  await button(page, '第1个附件，上传失败，点击重试').click();

  let sent = 0;
  // The sandbox receives the report through fetch, but the page never gets the answer. The network
  // is made unreachable before the abort, so the page can't find out in between that the report
  // arrived.
  await page.route('**/CreateIntelligence', async (route) => {
    sent++;
    await route.fetch();
    await misbehave(page, { unreachable: true });
    await route.abort();
  });
  await submit.click();
  release();
  await expect(page.getByText(/出错了/)).toBeVisible();
  // After the failure the text, the place, the photo and the stars must still be there, ready for
  // another attempt.
  await expect(text).toHaveValue('小桥断了，从上面绕');
  await expect(button(page, '地点 龙井村口')).toBeVisible();
  await expect(button(page, '第1个附件')).toBeVisible();
  await expect(button(page, '4星')).toHaveAttribute('aria-pressed', 'true');

  await misbehave(page, null);
  await submit.click();
  await expect(page.getByText('提交成功')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // The route below counts the report, and its map has a marker for it.
  await expect(page.getByRole('tab', { name: '路线情报·5' })).toBeVisible();
  await expect(button(page, '照片 小桥断了，从上面绕')).toHaveCount(1);
  await expect(page.getByRole('article').getByText('小桥断了，从上面绕')).toBeInViewport();
  // The button was pressed three times, but the call went out once. The first press was stopped by
  // the failed photo, and the last one had to recognise that the report had already arrived.
  expect(sent).toBe(1);
  const { items } = await (await readRoute(sandbox.url)).callListIntelligence({ routeId });
  const reports = items.flatMap(({ intelligence }) => intelligence ?? []);
  // Splits the reports with this text into the first and the rest; an empty rest proves that the
  // sandbox holds no duplicate.
  const [report, ...others] = reports.filter(({ content }) => content === '小桥断了，从上面绕');
  expect(others).toEqual([]);
  expect(report?.poiName).toBe('龙井村口');
  expect(report?.media).toHaveLength(1);
  // The position on the map. With a wrong datum it would be some hundred metres away.
  expect(report?.locationGcj02?.latitude).toBeCloseTo(30.2263, 4);
  // Four digits allow a difference of less than 0.00005 degrees, about five metres here.
  expect(report?.locationGcj02?.longitude).toBeCloseTo(120.1147, 4);
});

test('a report on its way can not be given up, and its success does not wait for the rating', async ({
  page,
  sandbox,
}) => {
  const text = await beginReport(page);
  await text.fill('溪水漫过了石板');
  // Three separate holds let the test finish the photo, the report and the rating one after
  // another, in the order it chooses.
  const release = await holdCalls(page, /CreateIntelligence/);
  const rate = await holdCalls(page, /CreateRouteRating/);
  const question = page.getByRole('alertdialog', { name: /会丢失当前填写的内容/ });
  const uploaded = await holdCalls(page, /\/objects\//, { times: 1 });
  await addPhoto(page, await takePhoto(page, 400, 300));
  await button(page, '提交').click();

  // Nothing is sent before the photo is uploaded, but it may arrive while the person reads the question.
  await page.goBack();
  await expect(question).toBeVisible();
  // Waits for the request from before the photo is released, because the report follows the upload
  // immediately.
  const sending = page.waitForRequest(/CreateIntelligence/);
  uploaded();
  await sending;
  // The person agrees to leave, but by now the report is being sent. So the page must stay open,
  // keep the text and say that it is still submitting.
  await question.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('还在提交，请稍等')).toBeVisible();
  await expect(text).toHaveValue('溪水漫过了石板');
  await page.goBack();
  await expect(question).toHaveCount(0);

  // Without an answer, people may leave after ten seconds. The answer closes the page and this question.
  await page.evaluate(() => {
    // Moves the page's clock ahead by ten seconds instead of waiting. The original function is
    // kept in now, since calling Date.now inside its replacement would never end.
    const { now } = Date;
    Date.now = () => now() + 10_000;
  });
  await page.goBack();
  const offer = page.getByRole('alertdialog', { name: /还不知道是否提交成功/ });
  await expect(offer).toBeVisible();
  release();
  // The rating is still held at this point, so success can depend only on the report.
  await expect(page.getByText('提交成功')).toBeVisible();
  await expect(offer).toHaveCount(0);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  rate();
  const { items } = await (await readRoute(sandbox.url)).callListIntelligence({ routeId });
  const isSame = (item: (typeof items)[number]) => item.intelligence?.content === '溪水漫过了石板';
  expect(items.filter(isSame)).toHaveLength(1);
});

test('the draft of a report survives an accidental tap and a closed app', async ({
  page,
  sandbox,
}) => {
  const text = await beginReport(page);
  await text.fill('竹林里有泉水');
  await button(page, '3星').click();
  // Held across the reload, so the app is closed in the middle of an upload. The photo must then
  // be part of the draft, or it couldn't go on uploading afterwards.
  const release = await holdCalls(page, /\/objects\//);
  await addPhoto(page, await takePhoto(page, 400, 300));
  await expect(button(page, '第1个附件，上传中')).toBeVisible();

  const question = page.getByRole('alertdialog', { name: /会丢失当前填写的内容/ });
  await page.goBack();
  await question.getByRole('button', { name: '取消' }).click();
  await expect(question).toHaveCount(0);
  await expect(text).toHaveValue('竹林里有泉水');

  await page.reload();
  await expect(text).toHaveValue('竹林里有泉水');
  await expect(button(page, '3星')).toHaveAttribute('aria-pressed', 'true');
  await expect(button(page, '第1个附件，上传中')).toBeVisible();
  release();
  await button(page, '提交').click();
  await expect(page.getByText('提交成功')).toBeVisible();
  const { items } = await (await readRoute(sandbox.url)).callListIntelligence({ routeId });
  const report = items.find(({ intelligence }) => intelligence?.content === '竹林里有泉水');
  expect(report?.intelligence?.media).toHaveLength(1);

  // A new form must start empty, which shows that the draft is dropped once its report is sent.
  await button(page, '提供情报').click();
  await expect(button(page, '提交')).toBeDisabled();
  await expect(text).toHaveValue('');
});

test('people reply to a report and to each other', async ({ page }) => {
  await logIn(page, member);
  await page.goto(`/route_reply_intelligence_page?routeId=${routeId}&reportId=report-${routeId}-1`);
  const sheet = page.getByRole('dialog', { name: '叶青禾的情报' });
  const field = sheet.getByRole('textbox', { name: '回复' });
  const comment = (text: string | RegExp) => sheet.getByRole('button', { name: text });
  await expect(sheet.getByText('全部回复·2')).toBeVisible();

  await comment(/周六就去/).click();
  await expect(field).toHaveAttribute('placeholder', '回复 白桃乌龙');
  // A tap outside the comments ends the reply to one person, and the field addresses everybody
  // again.
  await sheet.getByText('全部回复·2').click();
  await expect(field).toHaveAttribute('placeholder', '和大家讨论下路线...');
  await field.fill('水大吗？');
  // The refusal's own message has to reach the person, and the text must stay in the field for the
  // second attempt.
  await misbehave(page, { method: 'CreateComment', status: 400, msg: '歇一会儿再说' });
  await field.press('Enter');
  await expect(page.getByText('歇一会儿再说')).toBeVisible();
  await expect(field).toHaveValue('水大吗？');
  await misbehave(page, null);
  await field.press('Enter');
  await expect(sheet.getByText('全部回复·3')).toBeVisible();
  await expect(field).toHaveValue('');

  await comment(/周六就去/).click();
  // Sent with an empty text field, so a photo alone is enough for a reply.
  await addPhoto(page, await takePhoto(page, 400, 300));
  await button(page, '发送').click();
  await expect(comment(/回复: 白桃乌龙/)).toBeVisible();
  // The answer to a comment appears in the sheet but isn't added to the total: the first reply
  // raised it from 2 to 3, and this one leaves it at 3.
  await expect(sheet.getByText('全部回复·3')).toBeVisible();

  const thumb = comment(/有用/);
  await thumb.click();
  await expect(thumb).toHaveAttribute('aria-pressed', 'true');
  // After the reload the state can't come from the page's memory, so the vote must have been
  // stored.
  await page.reload();
  await expect(thumb).toHaveAttribute('aria-pressed', 'true');
});

test('a person corrects the labels of a route and adds a photo', async ({ page, sandbox }) => {
  await logIn(page, member);
  await page.goto(`/maintain_route_page?routeId=${routeId}`);
  const submit = button(page, '提交');
  await button(page, '湖景').click();
  await expect(submit).toBeEnabled();
  // The second tap undoes the first. With the labels as they were at the start, there is nothing
  // to submit.
  await button(page, '湖景').click();
  await expect(submit).toBeDisabled();

  await button(page, '自定义标签').click();
  await page.getByRole('textbox', { name: '新增标签' }).fill('有萤火虫');
  await button(page, '保存').click();
  await expect(button(page, '有萤火虫')).toHaveAttribute('aria-pressed', 'true');
  await addPhoto(page, await takePhoto(page, 400, 300));

  const client = await readRoute(sandbox.url);
  const countPhotos = async () => Number((await client.callListMedia({ routeId })).totalCount);
  // Counted before the first attempt, so that a photo added by either attempt shows up in the
  // difference.
  const before = await countPhotos();
  await misbehave(page, { method: 'CreateRouteSuggestion', unreachable: true });
  await submit.click();
  await expect(page.getByText(/出错了/)).toBeVisible();
  await misbehave(page, null);
  await submit.click();
  await expect(page.getByText('提交成功，待审核')).toBeVisible();
  await expect(page).not.toHaveURL(/maintain_route_page/);
  // Two attempts were made, the first with its suggestion call unreachable, yet the album may grow
  // by one photo only.
  expect(await countPhotos()).toBe(before + 1);
});
