/*
 * Opens profiles in the browser: the member's own, a stranger's and a deleted account's. Calls are
 * made to fail or are held back before a page is opened, and are let through later, so the tests
 * see both the incomplete page and the complete one. In between they check what must already be
 * visible and what must not move.
 */
import { expect, test } from './journey.ts';
import { holdCalls, logIn, member, misbehave, showTab } from './steps.ts';

test('people see their own workouts and their campaigns, in two lists', async ({ page }) => {
  await logIn(page, member);
  await showTab(page, '我的');
  await expect(page.getByRole('heading', { name: '林小满' })).toBeVisible();
  await page.getByRole('tab', { name: '我玩过的' }).scrollIntoViewIfNeeded();
  // Matches names such as 和12人一起玩, and the next one such as 公里 0:48:05, so that the two lists can
  // be told apart.
  const campaign = page.getByRole('button', { name: /和\d+人一起玩/ });
  const workout = page.getByRole('button', { name: /公里 \d+:\d\d:\d\d/ });
  await expect(campaign.first()).toBeVisible();
  // Checked after a campaign is visible. On a list that is still loading, a count of zero would
  // say nothing.
  await expect(workout).toHaveCount(0);

  await page.getByRole('tab', { name: '运动轨迹' }).click();
  await expect(workout.first()).toBeVisible();
  await expect(campaign).toHaveCount(0);

  await page.getByRole('tab', { name: '我玩过的' }).click();
  await campaign.first().click();
  await expect(page).toHaveURL(/post_detail/);
});

test.describe(() => {
  // Holds for this group only. Its tests make calls answer with 500 on purpose, while such an
  // error in the other tests stays unexpected.
  test.use({ expectedErrors: /status of 500/ });

  test('the own profile gets its photos when the network is back', async ({ page }) => {
    await logIn(page, member);
    // Set before the tab is opened, so that the first load of the profile already fails.
    await misbehave(page, { method: 'GetProfileV2', status: 500 });
    await showTab(page, '我的');
    await expect(page.getByRole('heading', { name: '林小满' })).toBeVisible();
    const photo = page.getByRole('button', { name: '第2张照片' });
    await expect(photo).toHaveCount(0);
    await misbehave(page, null);
    // The browser was never offline, so the event is sent by hand. The photos have to arrive
    // without a reload or a tap.
    await page.evaluate(() => window.dispatchEvent(new Event('online')));
    await expect(photo).toBeVisible();
  });

  test('the page of a stranger loads at the second try, and they can be followed and shared', async ({
    page,
  }) => {
    await logIn(page, member);
    await misbehave(page, { method: 'GetProfileV2', status: 500 });
    await page.goto('/profile_page?userId=u1001&hasBackButton=true');
    const retry = page.getByRole('button', { name: '刷新' });
    await expect(retry).toBeVisible();
    await misbehave(page, null);
    await retry.click();
    await expect(page.getByRole('heading', { name: '陈屿' })).toBeVisible();
    await expect(page.getByRole('region', { name: 'TA的俱乐部' })).toContainText('山野户外');
    await expect(page.getByRole('button', { name: '设置' })).toHaveCount(0);

    // Exact, since 关注 is also a part of 已关注, the name that the button gets afterwards.
    await page.getByRole('button', { name: '关注', exact: true }).click();
    await expect(page.getByRole('button', { name: '已关注' })).toBeVisible();

    await page.getByRole('button', { name: '分享', exact: true }).click();
    const weChat = page.frameLocator('iframe');
    await weChat.getByRole('button', { name: '苏禾' }).click();
    await expect(weChat.getByRole('dialog')).toContainText('Hi～欢迎找陈屿一起玩');
  });
});

test('content below a club stays in place when the club loads slowly', async ({ page }) => {
  await logIn(page, member);
  // Has to come before the page is opened, or the calls could be answered before they are held.
  const letClubThrough = await holdCalls(page, /GetClubInfo|GetClubLatestCampaign/);
  await page.goto('/profile_page?userId=u1001&hasBackButton=true');
  const club = page.getByRole('region', { name: 'TA的俱乐部' });
  await expect(club).toContainText('山野户外');
  const findPlace = () => page.getByRole('tab', { name: 'TA玩过的' }).boundingBox();
  const place = await findPlace();
  // Makes sure that the place above was measured while the club's details were still missing.
  // Otherwise the comparison at the end would compare the finished page with itself.
  await expect(club).not.toContainText('人来玩过');
  letClubThrough();
  await expect(club).toContainText('人来玩过');
  await expect(club.getByRole('button', { name: '去上车' })).toBeVisible();
  // Compares position and size, so the tab may neither move nor be resized by the late details.
  expect(await findPlace()).toEqual(place);
});

test('a deleted account can be neither followed nor shared', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/profile_page?userId=u1000&hasBackButton=true');
  await expect(page.getByRole('heading', { name: '已注销用户' })).toBeVisible();
  // Counting all buttons rules out following and sharing at once, whatever their names are.
  await expect(page.getByRole('button')).toHaveCount(1);
});
