/*
 * Follows a person through the search page, from an empty field to the history of earlier words.
 * The steps of the single test build on each other: the words searched in the first two make up
 * the history that the third one reads, so their order matters. Locators for the two result panels
 * keep clubs and campaigns apart.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member, misbehave, touch } from './steps.ts';

const field = (page: Page) => page.getByRole('textbox', { name: '搜索' });
const keywords = (page: Page) => page.getByRole('listitem');
const results = (page: Page, name: '俱乐部' | '活动') => page.getByRole('tabpanel', { name });
const showResults = (page: Page, name: '俱乐部' | '活动') =>
  page.getByRole('tab', { name }).click();

test('a person finds a club and a campaign, and searches for them again', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/search?cityCode=330100');
  await expect(field(page)).toBeFocused();
  await field(page).press('Enter');
  await expect(page.getByText('搜索内容不能为空')).toBeVisible();

  const clubs = results(page, '俱乐部');
  const campaigns = results(page, '活动');

  await test.step('while the keyboard still composes the word', async () => {
    // Playwright's own keyboard can't leave a word unfinished, so the text goes through the
    // browser's debugging protocol. The cursor stands at 2, after both characters, and the word is
    // not yet committed when the search button is pressed.
    const keyboard = await page.context().newCDPSession(page);
    const word = { text: '山野', selectionStart: 2, selectionEnd: 2 };
    await keyboard.send('Input.imeSetComposition', word);
    await page.getByRole('button', { name: '搜索' }).click();
    await clubs.getByRole('button', { name: '山野户外' }).click();
    await expect(page).toHaveURL(/club_page_v2\?clubID=c101/);
    await page.goBack();
    await expect(clubs.getByRole('button', { name: '山野户外' })).toBeInViewport();
  });

  await test.step('without the late answer to an older search', async () => {
    await misbehave(page, { method: 'SearchClub', delay: 1500 });
    // Created before the search starts, so the request can't be missed. Its response is awaited
    // further down.
    const olderSearch = page.waitForRequest(/SearchClub/);
    await field(page).fill('桨板');
    await page.getByRole('button', { name: '搜索' }).click();
    await expect(clubs.getByRole('status', { name: '加载中' })).toBeVisible();
    // Later calls are answered without the delay, so the search for 骑行 can overtake the one for
    // 桨板.
    await misbehave(page, null);
    // The spaces must not count: the history below holds 骑行 without them.
    await field(page).fill('  骑行 ');
    await field(page).press('Enter');
    await expect(clubs.getByRole('button', { name: '环湖骑行社' })).toBeVisible();
    await expect(page.getByText('俱乐部：1个；活动：')).toBeFocused();
    // Lets the late answer arrive before the next checks. Otherwise they could pass simply because
    // it was still on its way.
    await (await olderSearch).response();

    await showResults(page, '活动');
    await touch(
      campaigns
        .getByRole('article')
        .filter({ hasText: '环湘湖骑行' })
        .getByText('上车', { exact: true }),
    );
    await expect(page).toHaveURL(/post_detail/);
    await page.goBack();
    await showResults(page, '俱乐部');
    await expect(clubs.getByRole('button', { name: '环湖骑行社' })).toBeInViewport();
    // This club belongs to the older word 桨板, and would appear if the late answer had replaced the
    // newer results.
    await expect(clubs.getByRole('button', { name: '西湖桨板俱乐部' })).toHaveCount(0);
  });

  await test.step('by the words of earlier searches, until they are cleared', async () => {
    await page.getByRole('button', { name: '清除' }).click();
    await expect(field(page)).toBeFocused();
    // The newest word comes first: 山野, 桨板 and 骑行 were searched in this order.
    await expect(keywords(page)).toHaveText(['骑行', '桨板', '山野']);
    await page.reload();
    await page.getByRole('button', { name: '山野' }).click();
    await expect(field(page)).toHaveValue('山野');
    await page.getByRole('button', { name: '清除' }).click();
    // Searching 山野 again moves it to the front instead of adding it twice, so there are still
    // three words.
    await expect(keywords(page)).toHaveText(['山野', '骑行', '桨板']);

    await page.getByRole('button', { name: '清空' }).click();
    await page.getByRole('button', { name: '确定' }).click();
    await expect(keywords(page)).toHaveCount(0);
    // Shows that the words are gone from the storage as well, and not just from the page.
    await page.reload();
    await expect(page.getByText('搜过的词会留在这里')).toBeVisible();
  });
});
