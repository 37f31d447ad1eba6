/*
 * Edits the groups of one example in the gallery, each time from a row to a sheet and back. The
 * steps share the page and build on each other: the last one deletes the group that the others
 * have changed. What a row shows afterwards is the proof that a sheet was confirmed or dropped.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './gallery.ts';

const sheet = (page: Page) => page.getByRole('dialog');
/**
 * Looks inside the sheet only, so buttons of the same name on the page behind it don't count.
 */
const press = (page: Page, name: string) =>
  sheet(page).getByRole('button', { name, exact: true }).click();

test('an organiser changes the groups of a campaign, and a closed sheet changes nothing', async ({
  page,
}) => {
  await page.goto('/gallery?group=campaignGroups');
  const example = page.locator('section', { hasText: 'GroupsEditor, professional' });
  const group = example.getByRole('region', { name: /^亲子大帐/ });
  const rowOf = (name: string) => group.getByRole('button', { name });

  await test.step('a scheduled time is removed only when "none" is confirmed', async () => {
    const row = rowOf('定时报名');
    // Kept to show that cancelling brings back exactly this text.
    const text = await row.innerText();
    expect(text).toMatch(/\d\d月\d\d日/);
    const turnToNone = async () => {
      await row.click();
      const days = sheet(page).getByRole('spinbutton', { name: '日期' });
      await days.press('ArrowUp');
      await expect(days).toHaveAttribute('aria-valuetext', '不使用定时报名');
    };
    await turnToNone();
    await press(page, '取消');
    await expect(sheet(page)).toHaveCount(0);
    expect(await row.innerText()).toBe(text);
    await turnToNone();
    await press(page, '确定');
    await expect(row).toContainText('不使用定时报名');
  });

  await test.step('the keypad stays open for too many places', async () => {
    await rowOf('活动人数').click();
    await press(page, '1');
    await press(page, '确定');
    await expect(page.getByText('发布活动最多支持50人')).toBeVisible();
    // The first press takes away the 1 just typed, the second a figure of the former number, which
    // leaves 5.
    await press(page, '删除');
    await press(page, '删除');
    await press(page, '确定');
    await expect(rowOf('活动人数')).toContainText('最多5人');
  });

  await test.step('a price is kept to the fen', async () => {
    await rowOf('活动价格').click();
    await press(page, '删除');
    // A single figure after the point is filled up: 19.9 is shown as ¥19.90.
    for (const key of ['1', '9', '小数点', '9']) await press(page, key);
    await press(page, '确定');
    await expect(rowOf('活动价格')).toContainText('每人 ¥19.90');
  });

  await test.step('a group more than the edition allows is refused', async () => {
    const add = example.getByRole('button', { name: '新增分组' });
    await add.click();
    await expect(example.getByRole('region', { name: '第三组' })).toBeVisible();
    await add.click();
    await expect(page.getByText('发布活动最多支持3个分组')).toBeVisible();
    await example.getByRole('button', { name: /^删除亲子大帐/ }).click();
    await expect(group).toHaveCount(0);
    // The third group keeps its name although one before it is gone.
    await expect(example.getByRole('region', { name: '第三组' })).toBeVisible();
  });
});
