/*
 * Takes a new user from the login code through the questions about nickname, girl or boy, birthday
 * and picture to the main page. A closed app is played by closing the page and opening another in
 * the same context, which keeps the stored data. This shows which answers were kept and where the
 * next start continues.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { takePhoto } from './media.ts';
import {
  agreeToPrivacy,
  codeField,
  misbehave,
  openCodePage,
  pageInFront,
  showTab,
} from './steps.ts';

const newcomer = '13711112222';

const nickname = (page: Page) => page.getByRole('textbox', { name: '昵称' });
const tabs = (page: Page) => page.getByRole('navigation');
/** During the animation, two questions have this button. */
const goOn = (page: Page) =>
  page.locator('section:not([inert])').getByRole('button', { name: '下一步' }).click();

/**
 * Ends on the nickname question: the full code is enough, and no button is pressed after it.
 */
async function register(page: Page): Promise<void> {
  await agreeToPrivacy(page);
  await openCodePage(page, newcomer);
  await codeField(page).fill('1234');
}

/**
 * Expects the nickname question in front and ends on the picture. The birthday is taken as
 * proposed.
 */
async function answerQuestions(page: Page): Promise<void> {
  await nickname(page).fill('小鹿');
  await goOn(page);
  await page.getByText('奇迹boy').click();
  await goOn(page);
  // Waits for the next question, so that the press after it doesn't hit the button of the one
  // before.
  await page.getByText('你的生日是哪天？').waitFor();
  await goOn(page);
}

test.describe('with a backend that refuses a name', () => {
  // The browser logs the refused call as an error. The setting is limited to this group, so the
  // other tests don't accept such a message.
  test.use({ expectedErrors: /status of 400/ });

  test('a new user completes the profile after a refused name and a closed app', async ({
    page,
    context,
  }) => {
    await register(page);
    // Has 13 characters, of which the field keeps the first 11; the check after the refusal and
    // the profile at the end show the shorter name.
    await nickname(page).fill('山里的小鹿同学今天也要出门');
    await misbehave(page, { method: 'UpdateProfile', status: 400, msg: '昵称含有敏感词' });
    await goOn(page);
    await expect(page.getByText('昵称含有敏感词')).toBeVisible();
    await expect(nickname(page)).toHaveValue('山里的小鹿同学今天也要');
    await misbehave(page, null);
    // The same name is sent again without retyping, now that the refusal is switched off.
    await goOn(page);
    await page.getByText('甜酷girl').click();
    await goOn(page);
    await expect(page.getByText('你的生日是哪天？')).toBeVisible();
    await page.close();

    // The new start must skip the two answered questions and continue with the birthday.
    const later = await context.newPage();
    await later.goto('/');
    await expect(later.getByText('你的生日是哪天？')).toBeVisible();
    await goOn(later);
    const chooser = later.waitForEvent('filechooser');
    await later.getByRole('button', { name: '上传头像' }).click();
    await later.getByRole('button', { name: '从相册选择' }).click();
    await (await chooser).setFiles(await takePhoto(later, 400, 300));
    await later.getByRole('button', { name: '进入Peltra' }).click();
    await showTab(later, '我的');
    const profile = pageInFront(later, '山里的小鹿同学今天也要');
    // Asks for a picture that has loaded, not just for an image element with an address.
    await expect(profile.locator('img[src*="/objects/"][data-loaded]').first()).toBeVisible();
    await later.close();

    const nextDay = await context.newPage();
    await nextDay.goto('/');
    await expect(tabs(nextDay)).toBeVisible();
  });
});

test('back leads to the question before, and not out of the app', async ({ page }) => {
  await register(page);
  await expect(nickname(page)).toBeFocused();
  await nickname(page).fill('小鹿');
  await goOn(page);
  await page.getByText('奇迹boy').click();
  await goOn(page);
  // Checks the viewport and not mere visibility, since two questions can be in the document at
  // once.
  await expect(page.getByText('你的生日是哪天？')).toBeInViewport();
  await page.goBack();
  await expect(page.getByText('奇迹boy')).toBeInViewport();
  await page.goBack();
  await expect(nickname(page)).toHaveValue('小鹿');
  await expect(nickname(page)).toBeInViewport();
  // Starts again at the first question, which is where the two steps back have led.
  await answerQuestions(page);
  await expect(page.getByRole('button', { name: '上传头像' })).toBeInViewport();
});

test('a person who skips the picture is not asked again at the next start', async ({
  page,
  context,
}) => {
  await register(page);
  await answerQuestions(page);
  await page.getByRole('button', { name: '跳过' }).click();
  await expect(tabs(page)).toBeVisible();
  await page.close();

  // Skipping has to be remembered beyond the page, so the next start shows the main page at once.
  const nextDay = await context.newPage();
  await nextDay.goto('/');
  await expect(tabs(nextDay)).toBeVisible();
});
