import { expect, type Locator, type Page, type Route } from '@playwright/test';
import { cityMaps, provideCityFile } from '../sandbox/map/cityMaps.ts';

/** Phone numbers of people in the sandbox. */
export const organiser = '13800000001';
export const member = '13800000002';

export const cellphoneField = (page: Page) => page.getByRole('textbox', { name: '手机号' });
export const codeField = (page: Page) => page.getByRole('textbox', { name: '四位数字验证码' });

export async function agreeToPrivacy(page: Page): Promise<void> {
  await page.goto('/');
  await page.getByRole('button', { name: '同意', exact: true }).click();
}

export async function openCodePage(page: Page, cellphone: string): Promise<void> {
  await page.getByRole('checkbox').check();
  await page.getByRole('button', { name: '短信验证码登录' }).click();
  await cellphoneField(page).fill(cellphone);
  await page.getByRole('button', { name: '下一步' }).click();
}

/** Asks for a code, and waits until the phone has stored the request. */
export const awaitMessage = (page: Page, cellphone: string): Promise<void> =>
  awaitStored(page, 'login_code', () => openCodePage(page, cellphone));

/**
 * Runs `act`, and waits until its result is stored under `key`. If the app is closed earlier, the result may be lost.
 */
export async function awaitStored(
  page: Page,
  key: string,
  act: () => Promise<unknown>,
): Promise<void> {
  const before = await readSealedValue(page, key);
  await act();
  await expect.poll(() => readSealedValue(page, key)).not.toBe(before);
}

/** Returns the encrypted value as text. Each write changes it. */
const readSealedValue = (page: Page, wantedKey: string): Promise<string> =>
  page.evaluate(
    (wanted) =>
      new Promise<string>((resolve) => {
        const opening = indexedDB.open('peltra');
        opening.onsuccess = () => {
          const entries = opening.result.transaction('entries').objectStore('entries');
          const reading = entries.openCursor();
          reading.onsuccess = () => {
            const entry = reading.result;
            const [, key] = (entry?.key ?? []) as string[];
            if (entry && key !== wanted) entry.continue();
            else resolve(String(entry?.value ?? ''));
          };
          opening.result.close();
        };
      }),
    wantedKey,
  );

/** Skips animations, which halves the time. */
export async function logIn(page: Page, cellphone: string): Promise<void> {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await agreeToPrivacy(page);
  await openCodePage(page, cellphone);
  await codeField(page).fill('1234');
  await page.getByRole('button', { name: '消息' }).waitFor();
  await page.emulateMedia({ reducedMotion: null });
}

/**
 * Taps the position of an element, as a finger does. `click` fails when another element gets the press, such as the
 * layer that makes a whole card a button.
 */
export async function touch(what: Locator): Promise<void> {
  const element = await what.elementHandle();
  await element?.waitForElementState('stable');
  await what.tap({ force: true });
}

/**
 * The page or tab with this title, once it is in front. Covered pages and hidden tabs stay mounted: a locator for a text
 * or a picture finds theirs, too, and so does any `first()` right after a tap.
 */
export const pageInFront = (page: Page, title: string | RegExp): Locator => {
  const heading = page.getByRole('heading', { level: 1, name: title, exact: true });
  // A tab is in the main page, which has the title as well.
  return page.locator('[data-page]').filter({ has: heading }).last();
};

/** Opens a tab of the main page, and waits until the old one is behind it. A dialog may then hide the tabs at once. */
export async function showTab(page: Page, name: string): Promise<void> {
  const includeHidden = true;
  const tabs = page.getByRole('navigation', { includeHidden });
  const tab = tabs.getByRole('button', { name, includeHidden });
  await tab.click();
  await expect(tab).toHaveAttribute('aria-current');
}

/** Draws the maps that phones download for a route in this city. Otherwise the first download waits for the drawing. */
export async function drawMapsFor(city: '杭州' | '湖州'): Promise<void> {
  const needed = cityMaps.filter(({ cityName }) => ['全国', city].includes(cityName));
  await Promise.all(needed.map(provideCityFile));
}

/** The text field of a chat. */
export const messageField = (page: Page) => page.getByRole('textbox', { name: '消息' });

/** Chats in the list of messages, without its other rows. */
export const conversations = (page: Page) =>
  page.getByRole('listitem').filter({ has: page.getByRole('button', { name: '删除' }) });

export async function openSettings(page: Page): Promise<void> {
  await showTab(page, '我的');
  await page.getByRole('button', { name: '设置' }).click();
}

export async function logOut(page: Page): Promise<void> {
  await openSettings(page);
  await page.getByRole('button', { name: '退出登录' }).click();
  await page.getByRole('button', { name: '确定' }).click();
}

/** Makes the sandbox fail in this way from now on. `null` ends it. */
export async function misbehave(page: Page, mishap: object | null): Promise<void> {
  await page.request.fetch('/sandbox/misbehave', {
    method: mishap ? 'POST' : 'DELETE',
    data: mishap ? JSON.stringify(mishap) : undefined,
  });
}

/** Reloads the page after the backend has made the order, but before the app has the answer. */
export async function reloadWhileOrdering(page: Page, order: () => Promise<void>): Promise<void> {
  const loseAnswer = async (route: Route) => {
    await route.fetch();
    // The address remembers the attempt.
    await page.waitForURL(/olderOrderIds/);
    await page.reload();
  };
  await page.route('**/JoinCampaign', loseAnswer, { times: 1 });
  const reloaded = page.waitForEvent('load');
  await order();
  await reloaded;
}

/** Holds the matching calls until the returned function is called. */
export async function holdCalls(
  page: Page,
  calls: RegExp,
  options: { times?: number } = {},
): Promise<() => void> {
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(calls, (route) => isReleased.then(() => route.continue()), options);
  return release;
}
