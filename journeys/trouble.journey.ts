/*
 * Faults are switched on with `misbehave` while a user logs in, reads or returns, and the app has
 * to explain each one and recover. A fault stays until the next call replaces it or `null` clears
 * it, so the order of these calls decides which step fails. The session journey leaves its setting
 * in place during the second login.
 */
import { expect, test } from './journey.ts';
import {
  agreeToPrivacy,
  cellphoneField,
  codeField,
  conversations,
  logIn,
  member,
  misbehave,
  openCodePage,
  showTab,
} from './steps.ts';

test.use({ expectedErrors: /Failed to load resource/ });

test('wrong input gets a clear answer and loses nothing', async ({ page }) => {
  await agreeToPrivacy(page);
  await page.getByRole('checkbox').check();
  await page.getByRole('button', { name: '短信验证码登录' }).click();
  // Ten digits are one too few, so the button stays disabled. Further down, a digit typed after
  // the complete number is dropped.
  await cellphoneField(page).fill('1380000000');
  await expect(page.getByRole('button', { name: '下一步' })).toBeDisabled();
  await cellphoneField(page).fill(member);
  await cellphoneField(page).press('9');
  await expect(cellphoneField(page)).toHaveValue(member);
  await page.getByRole('button', { name: '下一步' }).click();

  const code = codeField(page);
  await code.fill('9999');
  await expect(page.getByText('验证码错误，请重新输入')).toBeVisible();
  await expect(code).toHaveValue('9999');

  await misbehave(page, { method: 'Login', garbage: true });
  // No button sends the code: completing the fourth digit does. Passing through three digits makes
  // the field incomplete first, so that the same code can be sent again.
  await code.fill('123');
  await code.fill('1234');
  await expect(page.getByText('收到的数据无法识别，请检查网络后重试')).toBeVisible();

  await misbehave(page, { method: 'Login', unreachable: true });
  await code.fill('123');
  await code.fill('1234');
  await expect(page.getByText('出错了，请稍后重试')).toBeVisible();

  await misbehave(page, null);
  await code.fill('123');
  await code.fill('1234');
  await expect(page.getByRole('navigation')).toBeVisible();
});

test('without a network people still see their own profile, and can retry the rest', async ({
  page,
}) => {
  // Messages that were loaded once are also shown offline.
  await misbehave(page, { method: 'ListClubMessageSummary', unreachable: true });
  await logIn(page, member);
  await misbehave(page, { unreachable: true });
  // Loading the app anew drops what the page held in memory, so the name has to appear without
  // help from the network or the earlier page.
  await page.goto('/');
  await showTab(page, '我的');
  await expect(page.getByRole('heading', { name: '林小满' })).toBeVisible();
  for (const tab of ['Peltra', '消息']) {
    await showTab(page, tab);
    await expect(page.getByRole('button', { name: '刷新' })).toBeVisible();
  }

  // The messages load by themselves, with the notices above them.
  await misbehave(page, null);
  await expect(conversations(page).first()).toBeVisible();
  await expect(page.getByRole('button', { name: /^通知消息\s*\d/ })).toBeVisible();
  await showTab(page, 'Peltra');
  await page.getByRole('button', { name: '刷新' }).click();
  await expect(page.getByRole('button', { name: '刷新' })).toBeHidden();
});

test('an expired session ends once, with one message, at the login page', async ({ page }) => {
  await logIn(page, member);
  // While the app is open, a call in the background may end the session earlier.
  await page.goto('about:blank');
  await misbehave(page, { expireSessions: true });
  await page.goto('/');
  // Several calls may fail at the start with the same expired session, but people should read
  // about it once.
  await expect(page.getByText('登录已失效，请重新登录')).toHaveCount(1);
  await openCodePage(page, member);
  await codeField(page).fill('1234');
  await expect(page.getByRole('navigation')).toBeVisible();
});
