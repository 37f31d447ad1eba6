/*
 * Visits the page of a campaign as a member and as an organiser, through its pictures, people,
 * sharing, reporting and cancelling. `misbehave` makes a named backend method fail until it is
 * called with null, so a test can show first the failure and then the same action succeeding. It
 * has to be set before the click or visit that sends the request.
 */
import { expect, test } from './journey.ts';
import { logIn, member, misbehave, organiser } from './steps.ts';

test.use({ expectedErrors: /Failed to load resource/ });

test('a person looks through a campaign, shares it and reports it', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/post_detail?postId=free-places');
  await expect(page.getByRole('heading', { name: /青山湖星空露营/ })).toBeVisible();

  await page.getByRole('button', { name: '查看第1张' }).click();
  await expect(page.getByText('1/5')).toBeVisible();
  await page.goBack();

  await page.getByRole('button', { name: '展开' }).click();
  await expect(page.getByRole('button', { name: '收起' })).toBeVisible();

  await page.getByRole('button', { name: /自带帐篷.*24人一起/ }).click();
  const people = page.getByRole('dialog', { name: '仅剩15个名额' });
  await people.getByRole('listitem').nth(6).getByRole('button').click();
  await expect(page).toHaveURL(/profile_page/);
  // Twice: from the profile to the list of people, then out of that list.
  await page.goBack();
  await page.goBack();

  const more = page.getByRole('button', { name: '分享或举报' });
  await more.click();
  await page.getByRole('button', { name: '分享', exact: true }).click();
  // The sharing happens in a frame, whose buttons the page's own locators can't find.
  const weChat = page.frameLocator('iframe');
  await weChat.getByRole('button', { name: '苏禾' }).click();
  await expect(weChat.getByRole('dialog')).toContainText('青山湖星空露营');
  await weChat.getByRole('button', { name: '发送', exact: true }).click();
  await expect(page.locator('iframe')).toHaveCount(0);

  await more.click();
  await page.getByRole('button', { name: '举报', exact: true }).click();
  const confirm = page.getByRole('button', { name: '确定' });
  // A report needs a reason before it can be confirmed.
  await expect(confirm).toBeDisabled();
  await page.getByRole('checkbox', { name: '骚扰' }).check();
  await misbehave(page, { method: 'CreateReport', status: 400, msg: '举报太频繁了' });
  await confirm.click();
  await expect(page.getByText('举报太频繁了')).toBeVisible();
  // The refused report keeps its reason, so confirming again is enough below.
  await expect(page.getByRole('checkbox', { name: '骚扰' })).toBeChecked();

  await misbehave(page, null);
  await confirm.click();
  await expect(page.getByText('举报成功')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a page without a network says so, and opens when the network is back', async ({ page }) => {
  await logIn(page, member);
  await misbehave(page, { method: 'GetCampaign', unreachable: true });
  await page.goto('/post_detail?postId=free-places');
  await expect(page.getByText('网络连接失败')).toBeVisible();
  await misbehave(page, null);
  await page.getByRole('button', { name: '刷新' }).click();
  await expect(page.getByRole('heading', { name: /青山湖星空露营/ })).toBeVisible();
  // A member never gets the organiser's menu, checked only once the heading shows that the
  // campaign has loaded.
  await expect(page.getByRole('button', { name: '管理' })).toHaveCount(0);
});

test('an organiser cancels a campaign', async ({ page }) => {
  await logIn(page, organiser);
  await page.goto('/post_detail?postId=longjing');
  await page.getByRole('button', { name: '管理' }).click();
  await page.getByRole('button', { name: '取消活动' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('活动已取消').first()).toBeVisible();
  await expect(page.getByRole('button', { name: '活动已取消' })).toBeVisible();
});

test('a double tap opens a sheet, and leaves it open', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/post_detail?postId=free-places');
  await page.getByRole('button', { name: '自动退' }).click();
  const sheet = page.getByRole('dialog');
  // The second click must come when the sheet is there, since it is the sheet that could take it
  // for a click outside.
  await sheet.waitFor();

  // The second click, at the place of the button.
  await page.mouse.down({ clickCount: 2 });
  // The mouse hasn't moved since the first click, so this lands on whatever now covers the button.
  await page.mouse.up({ clickCount: 2 });
  // Playwright clicks only what holds still and isn't covered, so a sheet that is closing wouldn't
  // pass by being visible for a last moment.
  await page.getByText('申请退款时间').click();
  await expect(sheet).toBeVisible();
});
