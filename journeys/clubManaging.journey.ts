/*
 * Lets founders and managers do the daily work of a club: answering applications and refunds,
 * changing facts and rules, and filling an album. Much of it is about refusals and impatience, so
 * calls are held or made to fail, and the same action is then tried again without entering
 * anything twice. Counts, badges and headings serve as evidence that a page has taken up a change
 * made on another one. Which club is acted for matters throughout, as the owner in two of the
 * tests has two.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { takePhoto } from './media.ts';
import { holdCalls, logIn, member, misbehave, organiser, pageInFront, showTab } from './steps.ts';

/** Founder of one club and manager of another. Both clubs approve new members. */
const ownerOfTwo = '13800000004';

/**
 * The name matches as a part, so an entry is found with or without a count or value behind it.
 * Where one name contains another, as with 切换 and 切换俱乐部, an exact match is needed instead.
 */
const entry = (page: Page, name: string) => page.getByRole('button', { name });
const card = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text });

test('the founder of two clubs answers for the one whose messages are open', async ({ page }) => {
  await logIn(page, ownerOfTwo);
  await showTab(page, '消息');
  await entry(page, '山野户外').click();

  const applications = entry(page, '俱乐部成员加入申请');
  await expect(applications).toContainText('2');
  await applications.click();
  // The page beneath asks for answers, too: about refunds.
  const applicants = pageInFront(page, /^加入申请/).getByRole('article');
  // An answered application may stay in the list but loses its button, so this locator counts 2, 1
  // and 0 as the answers are given.
  const open = applicants.filter({ has: entry(page, '同意') });
  await expect(open).toHaveCount(2);
  await open.first().getByRole('button', { name: '同意' }).click();
  await expect(open).toHaveCount(1);
  // One application is left, so first() isn't needed. A click on a locator with two matches would
  // fail.
  await open.getByRole('button', { name: '拒绝' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  // The reason was left empty, and the card shows a substitute for it.
  await expect(card(page, '拒绝理由：没有填写理由呢~')).toBeVisible();
  await expect(open).toHaveCount(0);
  await page.goBack();
  await expect(applications).not.toContainText(/\d/);

  const agree = card(page, '章台柳申请退款').getByRole('button', { name: '同意' });
  // The place is read now because the card is gone after the answer, while the later tap needs its
  // coordinates.
  const { x = 0, y = 0 } = (await agree.boundingBox()) ?? {};
  // Holding the answer makes the second tap fall into the time when the first is still being
  // worked on.
  const answer = await holdCalls(page, /ProcessRefundByParticipatedRecordResponse$/);
  await agree.tap();
  await agree.tap();
  // Longer than the pause of a double tap.
  await page.waitForTimeout(900);
  answer();
  await expect(page.getByText('退票成功~')).toBeVisible();
  await expect(card(page, '章台柳申请退款')).toHaveCount(0);
  // Another impatient tap, where the next request is now.
  await page.touchscreen.tap(x + 9, y + 9);
  // The stray tap just before must not have answered this request: it still has to offer its
  // refusal.
  await card(page, '白桃乌龙申请退款').getByRole('button', { name: '拒绝' }).click();
  await page.getByRole('textbox').fill('票已经订好了');
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('没有退款申请消息')).toBeVisible();

  await entry(page, '订单通知').click();
  await expect(card(page, '白桃乌龙的退款已拒绝')).toBeVisible();
  await page.goBack();
  await expect(entry(page, '订单通知')).not.toContainText(/\d/);
  await page.goBack();
  // Looks for a digit directly after Club, and so ignores digits elsewhere in the entry.
  await expect(entry(page, '山野户外')).not.toContainText(/Club\d/);
});

test.describe('with a backend that refuses', () => {
  // Covers the provoked status 400 as well as the 403 that strangers get.
  test.use({ expectedErrors: /status of 40[03]/ });

  test('an owner changes a club’s facts and rules, and then sees the next club', async ({
    page,
  }) => {
    await logIn(page, ownerOfTwo);
    await page.goto('/club_manage_page');
    await entry(page, '俱乐部基础信息').click();
    await entry(page, '名称').click();
    await page.getByRole('textbox').fill('二十刷登山队');
    // The refusal has to leave the text field open with the typed name, as the second attempt just
    // presses the button again.
    await misbehave(page, { method: 'UpdateClubInfo', status: 400, msg: '名称审核中' });
    await page.getByRole('button', { name: '保存' }).click();
    await expect(page.getByText('名称审核中')).toBeVisible();
    const oldName = page.getByText('十里琅珰登山队', { exact: true });
    // Other pages may hold the same name out of sight, so only a visible match counts.
    await expect(oldName.filter({ visible: true })).toBeVisible();
    await misbehave(page, null);
    await page.getByRole('button', { name: '保存' }).click();
    await expect(entry(page, '名称')).toContainText('二十刷登山队');
    await page.goBack();
    await expect(page.getByRole('heading', { name: '管理·二十刷登山队' })).toBeVisible();

    await entry(page, '成员加入权限').click();
    await page.getByRole('radio', { name: '无需审核自动加入' }).click();
    await expect(entry(page, '成员加入权限')).toContainText('无需审核自动加入');
    // The reload shows that the rule was kept by more than the open page.
    await page.reload();
    await expect(entry(page, '成员加入权限')).toContainText('无需审核自动加入');

    const contacts = entry(page, '俱乐部联系方式');
    await expect(contacts).toContainText('new');
    await contacts.click();
    await entry(page, '微信号码').click();
    // Empty is a valid value here: it removes the number, and the entry asks for one again.
    await page.getByRole('textbox').fill('');
    await page.getByRole('button', { name: '保存' }).click();
    await expect(entry(page, '微信号码')).toContainText('维护微信号');
    await page.goBack();
    await expect(contacts).not.toContainText('new');

    await expect(entry(page, '添加管理员')).toBeVisible();
    await entry(page, '切换俱乐部').click();
    await page.getByRole('button', { name: '切换', exact: true }).click();
    await expect(page.getByRole('heading', { name: '管理·山野户外' })).toBeVisible();
    // The first club was just set to accept people automatically, so this text shows that its rule
    // hasn't been carried over. The entry for adding managers is gone, too, as this person didn't
    // found the second club.
    await expect(entry(page, '成员加入权限')).toContainText('加入时需手动审核');
    await expect(entry(page, '添加管理员')).toHaveCount(0);
  });

  test('strangers read that they can’t manage the club', async ({ page }) => {
    await logIn(page, member);
    await page.goto('/club_manage_page');
    await expect(page.getByText('没有管理的俱乐部')).toBeVisible();
    // The address names an existing club, yet each of the three pages must refuse a person without
    // a role in it.
    for (const address of ['club_moments_manage', 'member_applications', 'club_order_messages']) {
      await page.goto(`/${address}?clubID=c101&clubName=x`);
      await expect(page.getByText('只有俱乐部的主理人和管理员可以这样做')).toBeVisible();
    }
  });

  test('photos are added to an album, without the failed one, and removed again', async ({
    page,
  }) => {
    await logIn(page, organiser);
    await page.goto('/club_manage_page');
    await entry(page, '俱乐部瞬间').click();
    const total = (count: number) => page.getByRole('heading', { name: `已上传的内容 ${count}` });
    await expect(total(34)).toBeVisible();

    const photo = await readFile(await takePhoto(page, 64, 48));
    const chooser = page.waitForEvent('filechooser');
    await entry(page, '点击上传').click();
    const asFile = (buffer: Buffer) => ({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
    // The middle one isn't an image and must be left out while the other two go on: 34 photos
    // become 36.
    const files = [photo, Buffer.from('no picture'), photo].map(asFile);
    // Set up before the files are handed over, because the refusal is meant for the saving that
    // follows the upload.
    await misbehave(page, {
      method: 'UpdateClubAlbum',
      status: 400,
      msg: '相册在整理，请稍后再试',
    });
    await (await chooser).setFiles(files);
    await expect(page.getByText('1张没有上传：这张图片打不开，请换一张')).toBeVisible();
    await expect(page.getByText('相册在整理，请稍后再试')).toBeVisible();
    await misbehave(page, null);
    // No file is chosen again, so the two good photos must have been kept since the refusal.
    await entry(page, '再试一次').click();
    await expect(total(36)).toBeVisible();

    await entry(page, '管理').click();
    await page.getByRole('checkbox', { name: '选择第1张照片' }).check();
    await page.getByRole('checkbox', { name: '选择第2张照片' }).check();
    // The button counts the selection. After the deletion nothing is selected and it has to be
    // disabled.
    await entry(page, '删除 2').click();
    await page.getByRole('button', { name: '确定' }).click();
    await expect(total(34)).toBeVisible();
    await expect(entry(page, '删除')).toBeDisabled();
  });
});
