/*
 * Walks through the first start and the log-in, from the consent to a login that outlives its
 * page. Pages of one context share cookies and storage, so closing a page and opening another
 * stands for a restart, and two open pages stand for two tabs. Some journeys break the connection
 * or the messages between tabs, and restore them before they check how the app recovers.
 */
import { expect, test } from './journey.ts';
import {
  agreeToPrivacy,
  awaitMessage,
  codeField,
  logIn,
  logOut,
  member,
  openCodePage,
  organiser,
  showTab,
} from './steps.ts';

test('a new user reads the consent, logs in, and is still logged in the next day', async ({
  page,
  context,
}) => {
  await page.goto('/');
  await expect(page.getByText('温馨提示')).toBeVisible();
  await page.getByRole('button', { name: '《用户协议》' }).click();
  await expect(page.getByText('Peltra用户协议')).toBeVisible();
  // Returns from the agreement to the consent, whose button is tapped next.
  await page.goBack();

  await page.getByRole('button', { name: '同意', exact: true }).click();
  // The log-in is tried before the agreement is ticked, so the app has to ask for that first.
  await page.getByRole('button', { name: '短信验证码登录' }).click();
  await expect(page.getByText('请阅读并勾选用户协议')).toBeVisible();
  await openCodePage(page, organiser);
  await expect(page.getByText('+86 138 0000 0001')).toBeVisible();
  await codeField(page).fill('1234');

  const tabBar = page.getByRole('navigation');
  for (const tab of ['Peltra', '路线', '消息', '我的']) {
    await showTab(page, tab);
    await expect(tabBar.getByRole('button', { name: tab })).toHaveAttribute('aria-current', 'page');
  }
  await expect(page.getByText('陈屿')).toBeVisible();

  // Only the page closes. The context keeps what was stored, and the new page has to find the
  // login there.
  await page.close();
  const nextDay = await context.newPage();
  await nextDay.goto('/');
  await expect(nextDay.getByRole('navigation')).toBeVisible();
});

test('without the consent the app asks again', async ({ page }) => {
  await page.goto('/settings');
  await expect(page).toHaveURL(/unauth\/privacy_page/);
  await page.reload();
  await expect(page.getByText('温馨提示')).toBeVisible();
});

test.describe('on a connection that loses the styles', () => {
  test.use({ expectedErrors: /ERR_FAILED|a style sheet failed to load/ });

  test('the first start offers a retry, and then shows the log-in with its styles', async ({
    page,
  }) => {
    await page.route(/\.css$/, (route) => route.abort());
    await page.goto('/');
    const retry = page.getByRole('link', { name: '重试' });
    await expect(retry).toBeVisible();
    // Has to come before the tap on the link, or the next load would lose its styles too.
    await page.unrouteAll();
    await retry.click();
    await page.getByRole('button', { name: '同意', exact: true }).click();
    const login = page.getByRole('button', { name: '短信验证码登录' });
    // The button would be visible without styles as well. Only its colour shows that they have
    // arrived.
    await expect(login).toHaveCSS('background-color', 'rgb(31, 253, 145)');
  });
});

test('an app that is closed at any moment of the log-in can continue', async ({
  page,
  context,
}) => {
  await agreeToPrivacy(page);
  await awaitMessage(page, member);
  await page.close();

  const again = await context.newPage();
  await again.goto('/');
  // Starts to wait before the code is typed, since the answer could otherwise come unnoticed.
  const answer = again.waitForResponse(/AuthService\/Login$/);
  await codeField(again).fill('1234');
  await answer;
  // The login is just being stored: it must be complete or missing.
  await again.close();

  const last = await context.newPage();
  await last.goto('/');
  const tabs = last.getByRole('navigation');
  const login = last.getByRole('button', { name: '短信验证码登录' });
  // Both outcomes are fine. This waits until one of them is on the screen, because isVisible below
  // answers at once and would take a page that is still loading for a finished login.
  await expect(tabs.or(login)).toBeVisible();
  if (await login.isVisible()) {
    await openCodePage(last, member);
    await codeField(last).fill('1234');
  }
  await showTab(last, '我的');
  await expect(last.getByText('林小满')).toBeVisible();
});

test.describe(() => {
  // The first tab may still be loading when the second one logs out.
  test.use({ expectedErrors: /status of 401/ });

  test('two tabs of one browser share the login and its end', async ({ page, context }) => {
    await agreeToPrivacy(page);
    const second = await context.newPage();
    await second.goto('/');
    // The second tab has to reach the log-in first. It then gets in only through the login of the
    // other tab, and can log out for both.
    await expect(second).toHaveURL(/unauth$/);
    await openCodePage(page, member);
    await codeField(page).fill('1234');
    await logOut(second);
    await expect(second.getByRole('button', { name: '短信验证码登录' })).toBeVisible();
    await expect(page.getByRole('button', { name: '短信验证码登录' })).toBeVisible();
  });

  test('a tab that was asleep shows the next user no page of the last one', async ({
    page,
    context,
  }) => {
    await logIn(page, member);
    const asleep = await context.newPage();
    // It hears neither from the other tab nor from the backend.
    await asleep.addInitScript(() => {
      BroadcastChannel.prototype.postMessage = () => {};
      Object.defineProperty(BroadcastChannel.prototype, 'onmessage', { set: () => {} });
    });
    // Comes after the init script, which takes effect only in documents that are loaded later.
    await asleep.goto('/settings');
    await expect(asleep.getByRole('button', { name: '退出登录' })).toBeVisible();
    // Cuts the tab off only once its settings are shown, so that it keeps a page of the member
    // while the user changes.
    await asleep.route('**/api/**', (route) => route.abort());
    await logOut(page);
    await openCodePage(page, organiser);
    await codeField(page).fill('1234');
    await expect(page.getByRole('navigation')).toBeVisible();
    // The calls have to work again before the reload, which should find the organiser’s login and
    // leave the settings.
    await asleep.unroute('**/api/**');
    await asleep.reload();
    await expect(asleep.getByRole('navigation')).toBeVisible();
    await expect(asleep).not.toHaveURL(/settings/);
  });
});
