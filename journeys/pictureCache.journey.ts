import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, member } from './steps.ts';

const shownPictures = (page: Page) => page.locator('img[src*="/pictures/"][data-loaded]');

const readKeptSizes = (page: Page) =>
  page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    const folder = await root.getDirectoryHandle('pictures', { create: true });
    const sizes: number[] = [];
    for await (const file of folder.values()) {
      sizes.push((await (file as FileSystemFileHandle).getFile()).size);
    }
    return sizes;
  });

test('pictures seen once show again when nobody serves them any more', async ({
  page,
  context,
}) => {
  await logIn(page, member);
  await expect(shownPictures(page)).not.toHaveCount(0);
  await expect(page.locator('img:not([data-loaded])[src*="/pictures/"]')).toHaveCount(0);
  const count = await shownPictures(page).count();
  await expect(async () => {
    const sizes = await readKeptSizes(page);
    expect(sizes).toHaveLength(count);
    expect(sizes).not.toContain(0);
  }).toPass();

  await context.route('**/pictures/**', (route) => route.abort());
  await page.reload();
  await expect(shownPictures(page)).toHaveCount(count);
});

test('a phone that can keep no pictures shows them all the same', async ({ page }) => {
  await page.goto('/');
  await page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    // Where this file lies, there can be no folder.
    await root.getFileHandle('pictures', { create: true });
  });
  const failure = page.waitForEvent('console', (message) =>
    message.text().startsWith('pictures are not kept'),
  );
  await logIn(page, member);
  await failure;
  await page.reload();
  await expect(shownPictures(page)).not.toHaveCount(0);
});
