/*
 * Checks the life of splash ads: they are downloaded while the app runs, shown at the next start
 * and removed at the log-out. `listAdTraces` reads what is stored in the page's private files and
 * its database, and `startAnew` replaces the window within the same context, so the storage
 * survives. The page passed to `startAnew` is closed, and the test must go on with the returned
 * one.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, logOut, member } from './steps.ts';

/** The names of the files and stored entries of ads. */
const listAdTraces = (page: Page) =>
  page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    // Creating the folder makes a phone without files give an empty list instead of an error.
    const folder = await root.getDirectoryHandle('files', { create: true });
    const names: string[] = [];
    // Removes the first number of a name, so ad_17.jpg becomes ad_.jpg and can be compared with a
    // fixed list.
    for await (const name of folder.keys()) names.push(name.replace(/\d+/, ''));

    const database = await new Promise<IDBDatabase>((resolve) => {
      const opening = indexedDB.open('peltra');
      opening.onsuccess = () => resolve(opening.result);
    });
    const keys = await new Promise<IDBValidKey[]>((resolve) => {
      const reading = database.transaction('entries').objectStore('entries').getAllKeys();
      reading.onsuccess = () => resolve(reading.result);
    });
    database.close();
    // A key is a list whose second item is the name of the entry.
    for (const place of keys) names.push((place as string[])[1] ?? '');
    // Sorting goes by character code, where capitals come before the underscore. That is why
    // adUrlsList stands before ad_.jpg in the expected list.
    return names.filter((name) => /^(ad|hasAd)/.test(name)).sort();
  });

/** Only a new window shows the splash page. A reload returns to the same page. */
async function startAnew(page: Page): Promise<Page> {
  const context = page.context();
  await page.close();
  const next = await context.newPage();
  await next.goto('/');
  return next;
}

test('ads are shown at the next start, and deleted at the log-out', async ({ page, context }) => {
  // Installed on the context and before the log-in, so the windows opened later have this clock as
  // well.
  await context.clock.install();
  await logIn(page, member);
  // The block is repeated until the list matches, and each attempt moves the clock on by two
  // seconds.
  await expect(async () => {
    // Ads load after the start of the app. Larger steps would exceed the timeout of requests.
    await context.clock.runFor(2_000);
    const traces = ['adLastSyncTime', 'adUrlsList', 'ad_.jpg', 'ad_.jpg', 'hasAd'];
    expect(await listAdTraces(page)).toEqual(traces);
  }).toPass();

  // From here on no splash picture can be downloaded, so an ad at the next start must come from
  // the stored files.
  await context.route('**/pictures/splash/**', (route) => route.abort());
  const nextDay = await startAnew(page);
  await nextDay.getByRole('button', { name: '查看广告' }).click();
  await expect(nextDay.frameLocator('iframe').getByText('Peltra 小程序')).toBeVisible();
  await nextDay.goBack();
  await expect(nextDay.getByRole('navigation')).toBeVisible();

  const lastDay = await startAnew(nextDay);
  await lastDay.getByRole('button', { name: '跳过' }).click();
  await logOut(lastDay);
  // The list below is read just once, so the log-out must have reached its last page before.
  await expect(lastDay.getByRole('button', { name: '短信验证码登录' })).toBeVisible();
  expect(await listAdTraces(lastDay)).toEqual([]);
});
