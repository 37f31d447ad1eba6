/*
 * Checks how pages, dialogs and tabs fit into the browser's history, with back, forward, reload,
 * direct links, double taps and swipes. Results are read from the address, the window title, the
 * focus and what is in view. The attributes data-entering and data-leaving mark pages in motion,
 * and tests wait for them to disappear where a running animation would spoil the result.
 */
import type { Page } from '@playwright/test';
import { newFinger } from './finger.ts';
import { expect, test } from './journey.ts';
import {
  agreeToPrivacy,
  holdCalls,
  logIn,
  member,
  openSettings,
  organiser,
  showTab,
} from './steps.ts';

/**
 * The navigation bar stands for the main page: if it is visible, the way back has ended there.
 */
const tabs = (page: Page) => page.getByRole('navigation');
const question = (page: Page) => page.getByRole('alertdialog');

test('back closes a page, and the page below is unchanged', async ({ page }) => {
  await agreeToPrivacy(page);
  await page.getByRole('checkbox').check();
  await page.getByRole('button', { name: '《用户协议》' }).click();
  await expect(page).toHaveURL(/ov_web_page/);
  await page.reload();
  await expect(page).toHaveURL(/ov_web_page/);
  await page.goBack();
  await expect(page.getByRole('button', { name: '短信验证码登录' })).toBeVisible();

  // The reload above has dropped the tick, so it is set again. This time nothing reloads, and the
  // tick must survive: the page below was kept and not built anew.
  await page.getByRole('checkbox').check();
  await page.getByRole('button', { name: '《用户协议》' }).click();
  await page.getByRole('button', { name: '返回' }).click();
  await expect(page.getByRole('checkbox')).toBeChecked();
  await expect(page).toHaveURL(/\/unauth$/);
});

test('a dialog closes with back and with a reload, and its page stays', async ({ page }) => {
  await logIn(page, member);
  await openSettings(page);
  const logout = page.getByRole('button', { name: '退出登录' });
  await logout.click();
  await expect(question(page)).toBeVisible();
  await page.goBack();
  await expect(question(page)).toHaveCount(0);
  // Focus returns to the button that opened the dialog, so keyboard users go on where they were.
  await expect(logout).toBeFocused();

  await logout.click();
  await expect(question(page)).toBeVisible();
  // A reload with the dialog open must bring back the page alone.
  await page.reload();
  await expect(page).toHaveURL(/settings/);
  await expect(logout).toBeVisible();
  await expect(question(page)).toHaveCount(0);
});

test('the window is named after the page in view, also when its title comes late', async ({
  page,
}) => {
  const mainTitle = 'Peltra，一起玩';
  await logIn(page, member);
  await expect(page).toHaveTitle(mainTitle);
  await showTab(page, '路线');
  await expect(page).toHaveTitle('路线');
  await showTab(page, 'Peltra');
  await expect(page).toHaveTitle(mainTitle);

  const card = page.getByRole('article').first();
  const title = await card.getByRole('button').first().innerText();
  await card.click();
  await expect(page).toHaveTitle(title);
  // Has to be in place before the reload. While the answer is held back the page doesn't know its
  // title, so the window bears the general name until the release.
  const release = await holdCalls(page, /\/GetCampaign$/);
  await page.reload();
  await expect(page.getByRole('main')).toBeVisible();
  await expect(page).toHaveTitle('Peltra');
  release();
  await expect(page).toHaveTitle(title);
  await expect(page.getByRole('heading', { name: title })).toBeFocused();
  await page.goBack();
  await expect(page).toHaveTitle(mainTitle);
});

test('a double tap on back doesn’t press the page below', async ({ page }) => {
  await logIn(page, organiser);
  await openSettings(page);
  // The second tap falls into the change of pages and must not reach what appears under it, such
  // as another tab.
  await page.getByRole('button', { name: '返回' }).dblclick();
  await expect(page).toHaveURL(/tabIndex=3/);
  // A single press must work again afterwards, so the protection has to end.
  await page.getByRole('button', { name: '设置' }).click();
  await expect(page).toHaveURL(/settings/);
});

test('a link opens its page, with the main page as the way back', async ({ page }) => {
  await logIn(page, member);
  await page.goto('/settings');
  await page.getByRole('button', { name: '返回' }).click();
  await expect(tabs(page)).toBeVisible();

  // A person who is logged in gets the main page in place of one from the login area.
  await page.goto('/unauth/scanLoginConfirm?token=stranger');
  await expect(tabs(page)).toBeVisible();

  // An address that would run a script must end on the error page, and back still leads to the
  // main page.
  await page.goto('/interaction_webview?pageUrl=javascript:alert(1)');
  await expect(page.getByText('这个页面打不开了')).toBeVisible();
  await page.getByRole('button', { name: '返回' }).click();
  await expect(tabs(page)).toBeVisible();

  await page.goto('/nowhere');
  await expect(page.getByText('找不到这个页面')).toBeVisible();
  await page.getByRole('button', { name: '返回' }).click();
  await expect(tabs(page)).toBeVisible();
});

test('after log-in there is no way back to the login pages', async ({ page }) => {
  await logIn(page, member);
  // Four changes of tab must leave this length as it is: they replace the history entry and add
  // none.
  const length = await page.evaluate(() => history.length);
  for (const tab of ['路线', '消息', '我的', 'Peltra']) await showTab(page, tab);
  await expect(page).toHaveURL(/tabIndex=0/);
  expect(await page.evaluate(() => history.length)).toBe(length);
  // Nothing lies ahead in the history either, so forward changes nothing.
  await page.goForward();
  await expect(tabs(page)).toBeVisible();
  await expect(page).toHaveURL(/tabIndex=0/);
});

test('a swipe to the right keeps the page and what is written on it', async ({ page }) => {
  await logIn(page, member);
  await page.getByRole('button', { name: '搜索' }).click();
  const field = page.getByRole('textbox', { name: '搜索' });
  await expect(field).toBeFocused();
  await field.fill('山野');
  const finger = await newFinger(page);
  // Moves 340 px to the right from near the left edge, as a swipe back would. The search that
  // follows finds the club only if the page and its text are still there.
  await finger.drag([20, 600], [360, 600]);
  await page.getByRole('button', { name: '搜索' }).click();
  const clubs = page.getByRole('tabpanel', { name: '俱乐部' });
  await expect(clubs.getByRole('button', { name: '山野户外' })).toBeVisible();
  await finger.drag([20, 600], [360, 600]);
  await page.getByRole('tab', { name: '活动' }).click();
  await expect(field).toHaveValue('山野');
});

test('pages don’t move when the browser has animated the way back, as Safari does', async ({
  page,
}) => {
  await logIn(page, organiser);
  const goBack = async () => {
    await openSettings(page);
    // Waits for the end of the opening, whose own transition would otherwise be counted as
    // movement on the way back.
    await expect(page.locator('[data-entering]')).toHaveCount(0);
    // The promise is wrapped in an object, because a bare one would be awaited here, before the
    // back step that settles it. The handle keeps it in the page until the result is fetched.
    const motion = await page.evaluateHandle(() => ({
      frames: new Promise<number>((resolve) => {
        // Counts movement alone; a transition of another property, such as a colour, doesn't
        // matter.
        const isMoving = (one: Animation) =>
          one instanceof CSSTransition && one.transitionProperty === 'transform';
        // Looks once at the popstate event and in ten frames after it, so 11 times. If a page
        // moves during the first four looks, the sum is 4.
        const count = (frames: number, rest: number) => {
          const sum = frames + Number(document.getAnimations().some(isMoving));
          if (rest > 0) requestAnimationFrame(() => count(sum, rest - 1));
          else resolve(sum);
        };
        window.addEventListener('popstate', () => count(0, 10), { once: true });
      }),
    }));
    await page.goBack();
    return motion.evaluate(({ frames }) => frames);
  };
  // Proves that the counter notices movement; without this, the 0 below would say nothing.
  expect(await goBack()).toBeGreaterThan(0);
  // Makes popstate events from now on report that the browser has already animated, so it has to
  // come after the first measurement.
  await page.evaluate(() =>
    Object.defineProperty(PopStateEvent.prototype, 'hasUAVisualTransition', { value: true }),
  );
  expect(await goBack()).toBe(0);
});

test('quick changes between back and forward end with the right page', async ({ page }) => {
  await logIn(page, organiser);
  await openSettings(page);
  // No waiting between these steps, so they meet animations that still run. Two times back and
  // forward end on the settings.
  await page.goBack();
  await page.goForward();
  await page.goBack();
  await page.goForward();
  // The ratio of 1 asks for the whole button: a page stuck halfway would show just a part of it.
  await expect(page.getByRole('button', { name: '退出登录' })).toBeInViewport({ ratio: 1 });
  await expect(page.locator('[data-entering], [data-leaving]')).toHaveCount(0);
  await page.getByRole('button', { name: '返回' }).click();
  await expect(tabs(page)).toBeInViewport({ ratio: 1 });
});
