/*
 * Follows the page of a club as a visitor, an owner, a manager and a fan of a brand see it. The
 * tests log in, open the club by its address or from a campaign, and compare what depends on the
 * role, such as income and headings. Several go on to another page and return, because a page that
 * was loaded earlier has to show what has changed since. The last test makes the backend fail, and
 * relies on facts that an earlier visit has stored.
 */
import { expect, test } from './journey.ts';
import { awaitStored, logIn, member, misbehave, organiser, showTab } from './steps.ts';

const brandOwner = '13800000006';

test('a visitor comes from a campaign, sees what the club does, and sends it to a friend', async ({
  page,
}) => {
  await logIn(page, member);
  await page.goto('/post_detail?postId=over');
  await page.getByRole('button', { name: '杭州慢慢走' }).first().click();
  await expect(page.getByRole('heading', { name: '杭州慢慢走' })).toBeVisible();
  await expect(page.getByText('河坊街以外的杭州')).toBeVisible();

  // The pattern is anchored at both ends, so it matches a label that is nothing but a stage, not a
  // title that mentions one.
  const stages = page.getByRole('article').getByText(/^(报名中|进行中|已结束)$/);
  await expect(stages.first()).toHaveText(/报名中|进行中/);
  await page.getByRole('tab', { name: '已结束' }).click();
  await expect(stages.first()).toHaveText('已结束');

  await page.getByRole('list', { name: '团队' }).getByRole('button', { name: '章台柳' }).click();
  await expect(page.getByRole('heading', { name: '章台柳' })).toBeVisible();
  await page.goBack();

  await page.getByRole('button', { name: '分享', exact: true }).click();
  // The choice of a friend is drawn inside an iframe, which locators of the page itself don't
  // reach.
  const weChat = page.frameLocator('iframe');
  await weChat.getByRole('button', { name: '苏禾' }).click();
  await expect(weChat.getByRole('dialog')).toContainText('杭州慢慢走');
});

test('a new name of a club is also shown on its campaigns, when its owner returns', async ({
  page,
}) => {
  await logIn(page, organiser);
  await page.goto('/club_page_v2?clubID=c101&scene=');
  await page.getByRole('button', { name: '管理', exact: true }).click();
  await page.getByRole('button', { name: '俱乐部基础信息' }).click();
  await page.getByRole('button', { name: '名称' }).click();
  await page.getByRole('textbox').fill('山野新篇');
  await page.getByRole('button', { name: '保存' }).click();
  // The saving has to be over before the test leaves the page.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  // Two steps back: from the facts to the management page, and from there to the club. That page
  // was opened under the old name, and its campaigns must show the new one.
  await page.goBack();
  await page.goBack();
  await expect(page.getByRole('article').first()).toContainText('山野新篇');
});

test('an owner sees what the club has earned, and manages the club that is shown', async ({
  page,
}) => {
  await logIn(page, organiser);
  await page.goto('/club_page_v2?clubID=c101&scene=');
  await expect(page.getByText('累计赚了')).toBeVisible();
  await expect(page.getByRole('heading', { name: '我发布的活动' })).toBeVisible();

  // He only manages this club: its income belongs to the founder.
  await page.goto('/club_page_v2?clubID=c102&scene=');
  // The heading comes first because it proves that the page has loaded. Without it, the missing
  // income below could simply be not there yet.
  await expect(page.getByRole('heading', { name: 'TA发布的活动' })).toBeVisible();
  await expect(page.getByText('累计赚了')).toHaveCount(0);
  // Managing c102 makes it the club that he acts for, which is why his own tab names 钱塘夜跑团
  // afterwards.
  await page.getByRole('button', { name: '管理', exact: true }).click();
  await expect(page).toHaveURL(/club_manage_page/);
  await page.goto('/');
  await showTab(page, '我的');
  const ownClub = page.getByRole('region', { name: '我的俱乐部' });
  await expect(ownClub).toContainText('钱塘夜跑团');

  // The income is that of the shown club, not of the one that he acted for before.
  const account = page.waitForRequest(/QueryMerchantAccount/);
  // The wait for the request is set up before this navigation, as a request that goes out before
  // anybody listens is missed.
  await page.goto('/club_page_v2?clubID=c101&scene=');
  expect((await account).headers()['x-peltra-club-id']).toBe('c101');
  await page.getByRole('button', { name: '我赚到的' }).click();
  await expect(page).toHaveURL(/operate_stats_page/);
  await page.goto('/');
  await showTab(page, '我的');
  // The same locator found the other club above. Looking at the income of c101 has changed the
  // club that he acts for.
  await expect(ownClub).toContainText('山野户外');
});

test('a brand shows its moments, which stop out of sight, and its organisers', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/club_page_v2?clubID=c107&scene=');
  const wall = page.getByRole('button', { name: '品牌瞬间' });
  // Ignores animations that follow the scroll position: they cost nothing at rest.
  const countRunning = () =>
    page.evaluate(() => {
      const running = document.getAnimations().filter(({ playState }) => playState === 'running');
      // Animations on the default clock share document.timeline, whereas those bound to scrolling
      // have a timeline of their own and drop out here.
      return running.filter(({ timeline }) => timeline === document.timeline).length;
    });
  await expect.poll(countRunning).toBe(1);
  // The last campaign may change as more are loaded, so scrolling and checking are repeated
  // together. The short timeout lets a failed round end quickly and scroll again.
  await expect(async () => {
    await page.getByRole('article').last().scrollIntoViewIfNeeded();
    await expect(wall).not.toBeInViewport({ timeout: 100 });
  }).toPass();
  await expect.poll(countRunning).toBe(0);

  await wall.click();
  await expect(page.getByRole('button', { name: '第1张照片' })).toBeVisible();
  // The click scrolls the wall back into view, where it may start to move again. Once the photos
  // cover it, the count has to fall to zero.
  await expect.poll(countRunning).toBe(0);
  await page.goBack();

  await page.getByRole('button', { name: '9人' }).click();
  await page.getByRole('dialog').getByRole('button', { name: '看看周野' }).click();
  await expect(page.getByRole('heading', { name: '周野' })).toBeVisible();
});

test.describe(() => {
  test.use({ expectedErrors: /status of 500/ });

  test('a club that fails to load keeps the known facts, and a tab that is tapped meanwhile loads', async ({
    page,
  }) => {
    await logIn(page, brandOwner);
    const name = page.getByRole('heading', { name: '山野户外' });
    // This first visit has to leave the club's facts in storage: after the reload, the name can't
    // come from the failing call.
    await awaitStored(page, 'club_info_of:c101', async () => {
      await page.goto('/club_page_v2?clubID=c101&scene=');
      await expect(name).toBeVisible();
    });

    await misbehave(page, { method: 'GetClubInfo', status: 500 });
    // The delay of 1.5 seconds keeps the first list on its way while the other tab is tapped, so
    // the test covers a tap during loading.
    await misbehave(page, { method: 'ListCampaignsByCreatorId', delay: 1500 });
    await page.reload();
    await expect(name).toBeVisible();
    await page.getByRole('tab', { name: '已结束' }).click();
    await expect(page.getByRole('article').getByText('已结束').first()).toBeVisible();
    await expect(page.getByText('俱乐部信息没有更新成功')).toBeVisible();

    await misbehave(page, null);
    // The backend answers normally again, so trying again must remove the message and keep the
    // name.
    await page.getByRole('button', { name: '重试' }).click();
    await expect(page.getByText('俱乐部信息没有更新成功')).toHaveCount(0);
    await expect(name).toBeVisible();
  });
});
