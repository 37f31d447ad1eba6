/*
 * Writes campaigns in the editor and publishes them, from the first picture to the answers of a
 * guest. Small helpers fill one row of the form each, and describe calls several of them to fill
 * what a campaign needs besides pictures, group size and price. Uploads are held back where a test
 * needs a picture that is still on its way, and released later. Where others must see the result,
 * a second phone is opened next to the organiser's.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { recordVideo, takePhoto } from './media.ts';
import { holdCalls, logIn, member, misbehave, organiser } from './steps.ts';

// One test lets the backend refuse a campaign with this status.
test.use({ expectedErrors: /status of 400/ });

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const titleField = (page: Page) => page.getByRole('textbox', { name: '活动标题' });
const contentField = (page: Page) => page.getByRole('textbox', { name: '活动内容' });
const publish = (page: Page) => button(page, '发布活动');
const attachments = (page: Page) => button(page, /^第\d个附件/);

/**
 * Needs a page with the button for a new campaign and a person who has a club to choose. Returns
 * when the form is ready for input.
 */
async function openEditor(page: Page, club: string): Promise<void> {
  await button(page, '发活动').click();
  await page.getByRole('dialog').getByRole('button', { name: club }).click();
  await expect(titleField(page)).toBeVisible();
}

async function addPicture(page: Page): Promise<void> {
  await addFiles(page, [await takePhoto(page, 400, 300)]);
}

/**
 * Hands over all files in one choice, so that limits on a selection can be tested, too.
 */
async function addFiles(page: Page, files: string[]): Promise<void> {
  const chooser = page.waitForEvent('filechooser');
  // Anchored, since the plain word would also match 添加分类标签.
  await button(page, /^添加$/).click();
  await button(page, '从相册选择').click();
  await (await chooser).setFiles(files);
}

/**
 * Types a number on the keypad of a row: '12' presses 1, then 2. With several groups the same row
 * appears once in each, and group counts them from zero.
 */
async function enter(page: Page, row: string, figures: string, group = 0): Promise<void> {
  await button(page, row).nth(group).click();
  for (const figure of figures) {
    // Exact, so that a figure can't match a longer name that contains it.
    await page.getByRole('dialog').getByRole('button', { name: figure, exact: true }).click();
  }
  await button(page, '确定').click();
  // The next row can be pressed only when the keypad no longer covers it.
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

async function chooseTime(page: Page): Promise<void> {
  await button(page, '活动时间').click();
  // Changes the first wheel by one step before the choice is confirmed.
  await page.getByRole('spinbutton').first().press('ArrowDown');
  await button(page, '下一步').click();
  await button(page, '确定').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

/** Chooses the nearest place and a future time, too. */
async function describe(
  page: Page,
  { title, content, tag }: { title: string; content: string; tag: string },
): Promise<void> {
  await titleField(page).fill(title);
  await contentField(page).fill(content);
  await button(page, '收起键盘').click();
  await button(page, '添加分类标签').click();
  await button(page, tag).click();
  await button(page, '活动地址').click();
  // The list of places arrives late, and there is nothing to confirm before it has an entry.
  await expect(page.getByRole('list', { name: '附近地点' }).getByRole('button')).not.toHaveCount(0);
  await button(page, '确定').click();
  await chooseTime(page);
}

/** Counts pictures that aren't uploaded yet. */
async function countKeptPictures(): Promise<number> {
  const names: string[] = [];
  const collect = async (folder: FileSystemDirectoryHandle) => {
    for await (const entry of folder.values()) {
      if (entry.kind === 'directory') await collect(entry);
      else names.push(entry.name);
    }
  };
  await collect(await navigator.storage.getDirectory());
  return names.filter((name) => name.startsWith('draft-')).length;
}

test('an organiser publishes a campaign that others find, changes it and copies it', async ({
  page,
  openPhone,
}) => {
  // Triples the time limit, since this journey goes through the editor several times and uses two
  // phones.
  test.slow();
  await logIn(page, organiser);
  await openEditor(page, '山野户外');
  await page.getByRole('tab', { name: '快捷' }).click();
  await publish(page).click();
  await expect(page.getByText('请至少上传一张图片')).toBeVisible();

  // Holds the upload before the picture is added, so that publishing surely meets an unfinished
  // picture.
  const release = await holdCalls(page, /CreateUploadSignature/);
  await addPicture(page);
  await publish(page).click();
  await expect(page.getByText('图片还在上传，请稍等')).toBeVisible();
  release();

  await describe(page, { title: '初雪之后走云栖', content: '慢慢走，路上煮茶。', tag: '徒步' });
  await enter(page, '活动人数', '12');
  await enter(page, '活动价格', '8');

  const refusal = '活动太多了，请稍后再试';
  // The refused campaign must stay in the form: the second press publishes it without entering
  // anything again.
  await misbehave(page, { method: 'CreateCampaignV2', status: 400, msg: refusal });
  await publish(page).click();
  await expect(page.getByText(refusal)).toBeVisible();
  await misbehave(page, null);
  await publish(page).click();
  await expect(page).toHaveURL(/post_detail/);
  await expect(page.getByRole('heading', { name: '初雪之后走云栖' })).toBeVisible();

  await button(page, '管理').click();
  await button(page, '编辑活动').click();
  await expect(titleField(page)).toHaveValue('初雪之后走云栖');
  await titleField(page).fill('初雪之后走云栖竹径');
  await button(page, '收起键盘').click();
  await button(page, '编辑活动').click();
  await expect(page.getByRole('heading', { name: '初雪之后走云栖竹径' })).toBeVisible();

  const friend = await openPhone(member);
  const found = friend.getByRole('article').filter({ hasText: '初雪之后走云栖竹径' });
  // The wheel scrolls what lies under the mouse, so the mouse has to be over the list first.
  await friend.getByRole('article').first().hover();
  // Scrolls by 600 pixels and looks again until the campaign appears. The short timeout keeps a
  // failed look from delaying the next scroll, and the check before scrolling keeps a found
  // campaign in view.
  await expect(async () => {
    if (!(await found.isVisible())) await friend.mouse.wheel(0, 600);
    await expect(found).toBeVisible({ timeout: 100 });
  }).toPass({ intervals: [100] });
  await found.getByRole('button').first().click();
  await expect(friend.getByText('慢慢走，路上煮茶。')).toBeVisible();

  await page.goBack();
  // Works from the page below the published campaign, to which the step back has led.
  await openEditor(page, '山野户外');
  await button(page, '📔历史模板').click();
  const past = page.getByRole('article').filter({ hasText: '初雪之后走云栖竹径' });
  await past.getByRole('button', { name: '使用' }).click();
  await button(page, '确定').click();
  await expect(titleField(page)).toHaveValue('初雪之后走云栖竹径');
  await expect(attachments(page)).toHaveCount(1);
  // The template brings the title and the picture, while the time is chosen anew for the copy.
  await chooseTime(page);
  await publish(page).click();
  await expect(page).toHaveURL(/post_detail/);
});

test('a draft is kept for its author', async ({ page }) => {
  await logIn(page, organiser);
  await openEditor(page, '山野户外');
  await titleField(page).fill('写到一半');
  // The picture can't be uploaded while this is held, so the draft has to keep the file itself on
  // the phone.
  const release = await holdCalls(page, /CreateUploadSignature/);
  await addPicture(page);
  await expect(attachments(page)).toHaveCount(1);
  // Polls, since the file may be written a little after the picture is shown. Reloading earlier
  // could lose it.
  await expect.poll(() => page.evaluate(countKeptPictures)).toBe(1);

  await page.goBack();
  await expect(page.getByText('没发完就走了?')).toBeVisible();
  // The first step back asks whether to leave. The second closes only that question and keeps the
  // form.
  await page.goBack();
  await expect(page.getByText('没发完就走了?')).toHaveCount(0);
  await expect(titleField(page)).toHaveValue('写到一半');

  await page.reload();
  // Released after the reload, so the picture on the new page can't come from an upload that ended
  // on the old one.
  release();
  await expect(titleField(page)).toHaveValue('写到一半');
  await expect(attachments(page)).toHaveCount(1);

  await button(page, '离开').click();
  // Leaving on purpose gives up the draft, which is why the next editor starts empty.
  await page.getByRole('alertdialog').getByRole('button', { name: '离开' }).click();
  await openEditor(page, '山野户外');
  await expect(titleField(page)).toHaveValue('');
});

test('a campaign takes one video', async ({ page }) => {
  await logIn(page, organiser);
  await openEditor(page, '山野户外');
  const clip = await recordVideo(page, 160, 120);
  // Of the three files the second video is one too many. The first video and the photo stay, which
  // makes two attachments.
  await addFiles(page, [clip, await takePhoto(page, 400, 300), clip]);
  await expect(page.getByText('最多只能添加1个视频')).toBeVisible();
  await expect(attachments(page)).toHaveCount(2);
});

test('a person without a club starts with the quick form', async ({ page }) => {
  await logIn(page, member);
  // No club is chosen here, so openEditor, which waits for that dialog, can't be used.
  await button(page, '发活动').click();
  await expect(titleField(page)).toBeVisible();
  await expect(button(page, '📔历史模板')).toHaveCount(0);
  await page.getByRole('tab', { name: '专业' }).click();
  await expect(page.getByText('发布成功后，才可以使用专业版')).toBeVisible();
  // The press on the other tab brings the message but must not switch the form.
  await expect(page.getByRole('tab', { name: '快捷' })).toHaveAttribute('aria-selected', 'true');
});

test('a club with the gifted edition adds questions, and reads the first answers', async ({
  page,
  openPhone,
}) => {
  test.slow();
  await logIn(page, '13800000006');
  await button(page, '发活动').click();
  // Kept for later: after the reload below, the gift must not be offered a second time.
  const present = page.getByRole('dialog', { name: '送你的俱乐部专业版' });
  await present.getByRole('button', { name: '开心收下' }).click();
  await addPicture(page);
  await describe(page, { title: '湖边的第一晚', content: '天幕已经搭好。', tag: '露营' });
  await button(page, '退款政策').click();
  await page.getByRole('radio', { name: /^24小时退/ }).click();
  await button(page, '确定').click();

  // The form is already filled in at this point, so it has to survive the reload on the page of
  // questions, too.
  await button(page, '问卷收集').click();
  await expect(button(page, '添加问题')).toBeVisible();
  // The phone closes the app meanwhile.
  await page.reload();
  await page.getByRole('switch').click();
  await button(page, '提交').click();
  await expect(page.getByText('默认报名信息收集表')).toBeVisible();
  await expect(present).toHaveCount(0);

  await button(page, '新增分组').click();
  // The new group makes two, and each needs its own size, price and deadline.
  for (const group of [0, 1]) {
    await enter(page, '活动人数', '6', group);
    await enter(page, '活动价格', '0', group);
    await button(page, '报名截止时间').nth(group).click();
    await button(page, '确定').click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
  await publish(page).click();
  // The campaign is free, and its participants are insured.
  await expect(page.getByText('报名费低于保险价格，不足的部分将由你承担')).toBeVisible();
  await button(page, '确定').click();
  await expect(page.getByRole('heading', { name: '湖边的第一晚' })).toBeVisible();

  // Joins on another phone, so that the organiser's page stays open as it was.
  const guest = await openPhone(member);
  await guest.goto(page.url());
  await button(guest, /^上车/).click();
  await guest.getByRole('dialog').getByRole('button', { name: /^上车/ }).click();
  await button(guest, '填写报名信息收集表').click();
  await guest.getByRole('radio').first().click();
  // Listing the fields doesn't wait for them. The click on the choice above does, so the form is
  // there by now.
  for (const field of await guest.getByRole('textbox').all()) await field.fill('带一把吉他');
  await button(guest, '提交').click();
  // Listens before the press and waits for the answer after it. Otherwise the organiser might look
  // before the answers have reached the backend.
  const sending = guest.waitForResponse(/UpdateQuestionnaireOfParticipant$/);
  await button(guest, /^确认/).click();
  await sending;

  // The page was loaded before the guest joined.
  await button(page, /^第一组/).click();
  await button(page, '管理林小满').click();
  await button(page, '查看用户信息').click();
  await expect(page.getByText('带一把吉他').first()).toBeVisible();
});
