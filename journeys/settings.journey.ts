/*
 * Goes through the settings: reading and copying, logging out, ending an account and changing the
 * environment. Each test logs in and calls `openSettings` before it does its own part. Both
 * deletion tests pass a page for the number and a page for the code, and end with a phone that is
 * logged out; one tries wrong entries first, the other loses the page and the answer on the way.
 */
import { expect, test } from './journey.ts';
import {
  awaitStored,
  cellphoneField,
  codeField,
  logIn,
  member,
  openCodePage,
  openSettings,
  organiser,
  pageInFront,
} from './steps.ts';

// The clipboard is read back by the first test, and needs a permission for that. The refused
// numbers, the wrong codes and the aborted call leave errors that are expected here.
test.use({
  expectedErrors: /status of 40[01]|ERR_FAILED/,
  permissions: ['clipboard-read', 'clipboard-write'],
});

test('a person reads about the app, copies its address and logs out', async ({ page }) => {
  await logIn(page, member);
  await openSettings(page);
  await page.getByRole('button', { name: '隐私政策' }).click();
  await expect(page.getByRole('heading', { name: '隐私政策' })).toBeVisible();
  await page.goBack();

  await page.getByRole('button', { name: '关于我们' }).click();
  // Matches a text such as version 1.2.3(45).
  await expect(page.getByText(/^version \d+\.\d+\.\d+\(\d+\)$/)).toBeVisible();
  await page.getByRole('button', { name: '联系我们' }).click();
  await page.getByRole('button', { name: '复制邮箱' }).click();
  await expect(page.getByText('复制成功')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('@');
  await page.goBack();

  await page.getByRole('button', { name: '退出登录' }).click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('退出登录成功')).toBeVisible();
  await expect(page.getByRole('button', { name: '短信验证码登录' })).toBeVisible();
});

test('an account is deleted only with its own number and code, and the number can be used again', async ({
  page,
}) => {
  const endAccount = page.getByRole('button', { name: '注销账户' });
  const code = codeField(page);
  async function askForCode(cellphone: string) {
    await cellphoneField(page).fill(cellphone);
    await page.getByRole('button', { name: '下一步' }).click();
  }

  await logIn(page, organiser);
  await openSettings(page);
  await page.getByRole('button', { name: '账号管理' }).click();
  await page.getByRole('button', { name: '注销账号' }).click();
  await endAccount.click();

  // The code is right, but the number belongs to another person, so the refusal must come from the
  // number.
  await askForCode(member);
  await code.fill('1234');
  await endAccount.click();
  await expect(page.getByText('这不是当前账号的手机号')).toBeVisible();
  await page.goBack();

  await askForCode(organiser);
  await code.fill('9999');
  await endAccount.click();
  await expect(page.getByText('验证码错误，请重新输入')).toBeVisible();
  // The wrong code stays in the field, so the person can correct it.
  await expect(code).toHaveValue('9999');

  await code.fill('123');
  await code.fill('1234');
  await page.getByRole('button', { name: '我再想想' }).click();
  // Filling 1234 over 1234 would change nothing. Passing through three digits makes the code
  // complete anew, after the first round was cancelled with 我再想想.
  await code.fill('123');
  await code.fill('1234');
  await endAccount.click();
  await expect(page.getByText('注销成功')).toBeVisible();
  await page.reload();
  await openCodePage(page, organiser);
  await code.fill('1234');
  // The number leads to the page for a new profile, which shows that the old account has not come
  // back.
  await expect(page).toHaveURL(/complete_profile/);
});

test('an account ends though the phone drops the code page and loses the answer', async ({
  page,
}) => {
  const endAccount = page.getByRole('button', { name: '注销账户' });
  await logIn(page, member);
  await openSettings(page);
  await page.getByRole('button', { name: '账号管理' }).click();
  await page.getByRole('button', { name: '注销账号' }).click();
  await endAccount.click();
  await cellphoneField(page).fill(member);
  // The reload below may come as soon as this returns. The request for the code must be stored by
  // then, or the code page could not be restored.
  await awaitStored(page, 'deactivation_code', () =>
    page.getByRole('button', { name: '下一步' }).click(),
  );
  await page.reload();
  await expect(page.getByText('+86 138 0000 0002')).toBeVisible();

  await page.route(/Deactivate$/, async (route) => {
    // The backend carries out the deletion here, and the next line drops its answer. The app sees
    // a failed call although the account is gone, and must still report success.
    await route.fetch();
    await route.abort();
  });
  await codeField(page).fill('1234');
  await endAccount.click();
  await expect(page.getByText('注销成功')).toBeVisible();
  await expect(page.getByRole('button', { name: '短信验证码登录' })).toBeVisible();
  // The log-out must be stored too, so the phone may not return to the ended account.
  await page.reload();
  await expect(page.getByRole('button', { name: '短信验证码登录' })).toBeVisible();
});

test('six quick taps beside the rows show the developers their environment', async ({ page }) => {
  await logIn(page, member);
  await openSettings(page);
  const environment = page.getByRole('button', { name: '切换环境（当前环境: release）' });
  // Covered pages stay mounted, so the settings page is picked by its title. One click with a
  // count of six sends six presses in quick succession at the same place.
  await pageInFront(page, '设置')
    .getByRole('main')
    .click({ position: { x: 100, y: 600 }, clickCount: 6 });
  await environment.click();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('新的环境为:debug')).toBeVisible();
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.getByText('温馨提示')).toBeVisible();
});
