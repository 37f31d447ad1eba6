/*
 * Checks the picture cache by comparing what is visible on the page with the files in the
 * browser's private storage. Tests wait until seen pictures are also kept, then take away the
 * server, damage files or block the cache itself. Pictures must still be shown wherever a source
 * for them is left, and the cache must recover once its obstacle is gone.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './journey.ts';
import { logIn, logOut, member } from './steps.ts';

// Expects errors of pictures further down, of the cache's index, and of the chat without a network.
test.use({
  serviceWorkers: 'allow',
  expectedErrors:
    /Failed to load resource|Exception loading sqlite3 module|ERR_INTERNET_DISCONNECTED/,
});

const shownPictures = (page: Page) => page.locator('img[src*="/pictures/"][data-loaded]');

/** The URLs of all visible pictures. Empty while one of them is missing. */
const readSeenPictures = (page: Page) =>
  page.evaluate(() => {
    const pictures = [...document.querySelectorAll<HTMLImageElement>('img[src*="/pictures/"]')];
    const seen = pictures.filter((picture) => {
      const { top, left, width } = picture.getBoundingClientRect();
      // Pictures below or right of the window don't count: with a height of 800, one that starts
      // at 900 is left out.
      return width > 0 && top < innerHeight && left < innerWidth && picture.checkVisibility();
    });
    // One picture without pixels empties the whole list, so that polling goes on instead of
    // comparing a part.
    return seen.every(({ naturalWidth }) => naturalWidth > 0)
      ? seen.map(({ currentSrc }) => currentSrc)
      : [];
  });

/** The URLs of all pictures in the cache. */
const readKeptPictures = (page: Page) =>
  page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    // Creating the folder makes a missing one read as an empty cache, not as an error.
    const folder = await root.getDirectoryHandle('pictures', { create: true });
    const kept: string[] = [];
    for await (const [name, file] of folder.entries()) {
      // The cache may delete a file meanwhile.
      const content = await (file as FileSystemFileHandle).getFile().catch(() => undefined);
      // Empty files are skipped, since they hold no picture yet. The names are encoded URLs,
      // because a file name can't contain slashes.
      if (content?.size) kept.push(decodeURIComponent(name));
    }
    return kept;
  });

/**
 * Call this before the step that fails, and await the result after it, or the message may be
 * missed.
 */
const seeKeeperFail = (page: Page) =>
  page.waitForEvent('console', (message) => message.text().startsWith('pictures are not kept'));

test('pictures that were seen are shown again when their server is gone', async ({
  page,
  context,
}) => {
  await logIn(page, member);
  // Files are written some time after the pictures appear, so the whole comparison is repeated.
  // The minimum of 10 matters because an empty list would pass the comparison.
  await expect(async () => {
    const seen = await readSeenPictures(page);
    expect(seen.length).toBeGreaterThan(10);
    expect(await readKeptPictures(page)).toEqual(expect.arrayContaining(seen));
  }).toPass();
  const seen = await readSeenPictures(page);

  // From here no request for a picture succeeds, so what the reload shows must come from the
  // cache.
  await context.route('**/pictures/**', (route) => route.abort());
  await page.reload();
  await expect.poll(() => readSeenPictures(page)).toEqual(seen);

  await logOut(page);
  // The login page has to be there before the cache is read, as logging out also empties it.
  await page.getByRole('checkbox').waitFor();
  expect(await readKeptPictures(page)).toEqual([]);
});

test('damaged pictures are loaded again', async ({ page }) => {
  await logIn(page, member);
  const readSizes = (names: string[]) =>
    page.evaluate(async (names) => {
      const root = await navigator.storage.getDirectory();
      const folder = await root.getDirectoryHandle('pictures');
      const files = names.map(
        async (name) =>
          (await (await folder.getFileHandle(encodeURIComponent(name))).getFile()).size,
      );
      // A file that is missing for a moment gives an empty list, which can't equal the two
      // expected sizes, so polling continues.
      return Promise.all(files).catch(() => []);
    }, names);
  await expect(async () => {
    const seen = await readSeenPictures(page);
    expect(seen.length).toBeGreaterThan(10);
    expect(await readKeptPictures(page)).toEqual(expect.arrayContaining(seen));
  }).toPass();
  const seen = await readSeenPictures(page);
  const torn = seen.slice(0, 2);
  const sizes = await readSizes(torn);

  await page.evaluate(async ([half, zeros]) => {
    const root = await navigator.storage.getDirectory();
    const folder = await root.getDirectoryHandle('pictures');
    for (const name of [half, zeros]) {
      const entry = await folder.getFileHandle(encodeURIComponent(name as string));
      const content = await (await entry.getFile()).arrayBuffer();
      const stream = await entry.createWritable();
      // The two kinds of damage differ: one file loses half of its bytes, so 1000 become 500,
      // while the other keeps its length and has only zeros. The size alone can't reveal the
      // second.
      const isHalf = name === half;
      await stream.write(
        isHalf ? content.slice(0, content.byteLength / 2) : new Uint8Array(content.byteLength),
      );
      // The damage reaches the file only when the stream is closed.
      await stream.close();
    }
  }, torn);
  await page.reload();
  await expect.poll(() => readSeenPictures(page)).toEqual(seen);
  // The sizes tell when the halved file is whole again. The zeroed one had its full size all
  // along, so the check of the visible pictures covers it.
  await expect.poll(() => readSizes(torn)).toEqual(sizes);
});

test('a phone that can’t cache pictures still shows them', async ({ page }) => {
  // The storage belongs to the page's origin, so a page must be open before the obstacle can be
  // placed.
  await page.goto('/');
  await page.evaluate(async () => {
    const root = await navigator.storage.getDirectory();
    // A file with this name, so that the app can't create the folder.
    await root.getFileHandle('pictures', { create: true });
  });
  const failure = seeKeeperFail(page);
  await logIn(page, member);
  await failure;
  await page.reload();
  await expect(shownPictures(page)).not.toHaveCount(0);
});

test('pictures are cached once the network is back', async ({ page, context }) => {
  await context.route('**/*.wasm', (route) => route.abort());
  const failure = seeKeeperFail(page);
  await logIn(page, member);
  await failure;
  await context.unroute('**/*.wasm');
  // Opening a campaign gives the cache another chance to start, without a reload of the page.
  await page.getByRole('article').first().click();
  await expect.poll(() => readKeptPictures(page)).not.toHaveLength(0);
});

test('pictures that fail to load are hidden, until the network is back', async ({
  page,
  context,
}) => {
  await context.route('**/pictures/**', (route) => route.abort());
  await logIn(page, member);
  const card = page.getByRole('article').first();
  await card.waitFor();
  // The images are removed from the card, not merely made invisible.
  await expect(card.locator('img')).toHaveCount(0);

  await context.unroute('**/pictures/**');
  // Only the route had blocked the pictures. Going offline and back makes the browser report a
  // returned network, which is the app's signal to try again.
  await context.setOffline(true);
  await context.setOffline(false);
  await expect(card.locator('img[data-loaded]')).not.toHaveCount(0);
});
