/*
 * Checks that a person gets into the app when something interrupts them: a closed or reloaded
 * page, missing scripts, a lost connection or a phone that can’t store anything. Each journey sets
 * up its trouble before the step that meets it. Afterwards it looks for the page that the person
 * wanted, or for the log-in if they had left it.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import {
  agreeToPrivacy,
  awaitMessage,
  awaitStored,
  codeField,
  logIn,
  member,
  openSettings,
  showTab,
} from './steps.ts';

const tabs = (page: Page) => page.getByRole('navigation');

test('the code is still valid when the phone has closed the page meanwhile', async ({
  page,
  context,
}) => {
  await agreeToPrivacy(page);
  await awaitMessage(page, member);
  await page.reload();
  await expect(page.getByText('+86 138 0000 0002')).toBeVisible();
  await page.close();

  const again = await context.newPage();
  let sent = 0;
  // Listens before the page opens, so that a code requested right at the start is counted too.
  again.on('request', (request) => {
    if (request.url().endsWith('GetSMSVerificationCode')) sent += 1;
  });
  await again.goto('/');
  await codeField(again).fill('1234');
  await expect(tabs(again)).toBeVisible();
  expect(sent).toBe(0);
});

test('a person who leaves the code page doesn’t return to it', async ({ page }) => {
  await agreeToPrivacy(page);
  await awaitMessage(page, member);
  // Both steps back happen within the wait for the store. Otherwise the reload below could come
  // before the change is stored, and bring the code page back.
  await awaitStored(page, 'login_code', async () => {
    await page.goBack();
    await page.goBack();
  });
  await expect(codeField(page)).toHaveCount(0);
  await page.reload();
  await expect(page.getByRole('checkbox')).not.toBeChecked();
  await expect(page.getByRole('button', { name: '短信验证码登录' })).toBeVisible();
});

test("a friend's campaign opens above the main page after the log-in", async ({ page }) => {
  await page.goto('/search?cityCode=330100');
  await page.getByRole('button', { name: '同意', exact: true }).click();
  await awaitMessage(page, member);
  // The wanted address has to survive the consent, the code page and this reload.
  await page.reload();
  await codeField(page).fill('1234');
  await expect(page).toHaveURL(/search\?cityCode=330100/);
  await page.goBack();
  await showTab(page, '我的');
});

test.describe('after an update', () => {
  test.use({ serviceWorkers: 'block', expectedErrors: /status of 404/ });

  test('a page whose scripts are gone reloads in its place', async ({ page }) => {
    await logIn(page, member);
    // Only the first two requests for this script fail. Later ones get the real file.
    await page.route(/assets\/SettingsPage-.*js$/, (route) => route.fulfill({ status: 404 }), {
      times: 2,
    });
    await page.route('/', async (route) => {
      // When the app fetches the start page, it gets the name of another script and can tell that
      // there is a new version. A real navigation still gets the working page.
      const isQuestion = route.request().resourceType() === 'fetch';
      await (isQuestion
        ? route.fulfill({ body: 'start-of-another-version.js' })
        : route.continue());
    });
    // Waits from before the tap, since the reload could otherwise be over unnoticed.
    const start = page.waitForEvent('load');
    await openSettings(page);
    await start;
    await page.unrouteAll();
    await expect(page.getByRole('button', { name: '退出登录' })).toBeVisible();
  });
});

test.describe('on a connection that loses all scripts', () => {
  test.use({ expectedErrors: /ERR_FAILED/ });

  test('the launch screen offers a retry, which succeeds', async ({ page }) => {
    await page.route(/\.js$/, (route) => route.abort());
    await page.goto('/settings');
    const retry = page.getByRole('link', { name: '重试' });
    await expect(retry).toBeHidden();
    // The link is hidden until the animations of the launch screen end, so they are finished at
    // once instead of waited for.
    await page.evaluate(() => {
      for (const animation of document.getAnimations()) animation.finish();
    });
    await page.unrouteAll();
    await retry.click();
    await expect(page.getByText('温馨提示')).toBeVisible();
  });
});

for (const [trouble, breakStores] of [
  [
    'never opens its stores',
    () => {
      // The request takes listeners but never calls them, so neither a success nor an error
      // arrives.
      IDBFactory.prototype.open = () => ({ addEventListener() {} }) as never;
    },
  ],
  [
    'is full',
    () => {
      // Here the stores open and can be read, but each put fails.
      IDBObjectStore.prototype.put = () => {
        throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
      };
    },
  ],
] as const) {
  test(`a user can log in on a phone that ${trouble}`, async ({ page }) => {
    // Runs before the app’s own scripts, which therefore never see the working store.
    await page.addInitScript(breakStores);
    await logIn(page, member);
    await showTab(page, '我的');
    await expect(page.getByText('林小满')).toBeVisible();
  });
}
