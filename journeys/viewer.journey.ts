/*
 * The gallery's picture viewer is driven by touch: opened from a thumbnail, swiped, dragged away,
 * and used to play and save videos. Each journey starts on a freshly loaded media page. The
 * counter shows whether the viewer is open and at which of the six places. Since the viewer
 * doesn't react to fingers straight away, the first gesture after opening is often repeated until
 * it has an effect, and the checks of the address make sure that closing didn't also leave the
 * gallery.
 */
import type { Page } from '@playwright/test';
import { newFinger } from './finger.ts';
import { expect, test } from './gallery.ts';

// Two files of the gallery are missing on purpose.
test.use({ expectedErrors: /status of 404/ });

test.beforeEach(({ page }) => page.goto('/gallery?group=media'));

const open = (page: Page, place: number) =>
  page.getByRole('button', { name: `第${place}张`, exact: true }).tap();

test('pictures are swiped, and close by a long drag, by a tap and by back', async ({ page }) => {
  const finger = await newFinger(page);
  const thumbnail = page.getByRole('button', { name: '第1张', exact: true });
  await open(page, 1);
  await expect(async () => {
    await finger.drag([300, 400], [60, 400]);
    await expect(page.getByText('2/6')).toBeVisible({ timeout: 1000 });
  }).toPass();

  const counter = page.getByText('2/6');
  // A pull of 70 pixels springs back and the viewer is fully opaque again, while the next one of
  // 120 pixels closes it.
  await finger.drag([180, 300], [180, 370]);
  await expect(counter.locator('..')).toHaveCSS('opacity', '1');
  await finger.drag([180, 300], [180, 420]);
  await expect(thumbnail).toBeVisible();

  await open(page, 2);
  await expect(counter).toBeVisible();
  await page.goBack();
  await expect(thumbnail).toBeVisible();

  await open(page, 2);
  await expect(async () => {
    await page.touchscreen.tap(180, 300);
    await expect(thumbnail).toBeVisible({ timeout: 1500 });
  }).toPass();
  await expect(page).toHaveURL(/group=media/);

  await open(page, 2);
  await expect(counter).toBeVisible();
  await page.reload();
  await expect(thumbnail).toBeVisible();
});

test('a picture closes when the user goes back before it begins to open', async ({ page }) => {
  // The promise isn't awaited yet: the observer has to be in place before the tap that opens the
  // picture.
  const goneBack = page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        new MutationObserver((_, observer) => {
          if (!document.querySelector('[data-sliding]')) return;
          // Going back changes the page again. Without disconnecting first, the observer could go
          // back a second time and leave the gallery.
          observer.disconnect();
          history.back();
          resolve();
        }).observe(document.body, { childList: true, subtree: true });
      }),
  );
  await open(page, 1);
  await goneBack;
  await expect(page.getByText('1/6')).toHaveCount(0);
  await expect(page).toHaveURL(/group=media/);
});

test('a video stops when it is closed, and a long press saves it', async ({ page }) => {
  const finger = await newFinger(page);
  const video = page.locator('.pswp video');
  const isPaused = () => video.evaluate((element: HTMLVideoElement) => element.paused);
  await open(page, 3);
  const pause = page.getByRole('button', { name: '暂停' });
  await expect(pause).toBeVisible();
  await pause.tap();
  await expect.poll(isPaused).toBe(true);
  await page.getByRole('slider', { name: '播放进度' }).fill('0.5');
  await expect(page.getByText('00:03')).toBeVisible();

  const download = page.waitForEvent('download');
  // The finger stays down until the button appears, because the press has to last. It is lifted
  // before the tap, which is a new touch.
  await finger.press([180, 300]);
  const save = page.getByRole('button', { name: '保存视频' });
  await save.waitFor();
  await finger.lift();
  await save.tap();
  expect((await download).suggestedFilename()).toMatch(/^clip.*\.webm$/);
  await expect(page.getByText('视频已保存到相册')).toBeVisible();
  // The closing sheet still covers the video.
  await expect(page.getByText('保存视频')).toHaveCount(0);

  // The video has to play again before the swipe. If it were still paused from before, the last
  // check would pass without the viewer stopping anything.
  await page.touchscreen.tap(180, 300);
  await expect.poll(isPaused).toBe(false);
  await finger.drag([300, 400], [60, 400]);
  await expect(page.getByText('4/6')).toBeVisible();
  expect(await isPaused()).toBe(true);
});

test('an iPhone asks for another tap when a video takes long to arrive', async ({ page }) => {
  await page.evaluate(() => {
    // Browsers let a page share only shortly after a tap. Here the activation counts as used up,
    // as after a slow download, so the app has to ask for another tap. The fake `share` writes the
    // file name into the title, where the test can read it.
    Object.defineProperties(navigator, {
      userAgent: { value: 'iPhone' },
      userActivation: { value: { isActive: false } },
      canShare: { value: () => true },
      share: {
        value: async ({ files }: { files: File[] }) => {
          document.title = `shared ${files[0]?.name}`;
        },
      },
    });
  });
  const finger = await newFinger(page);
  await open(page, 3);
  const save = page.getByRole('button', { name: '保存视频' });
  // The viewer ignores fingers until it is open.
  await expect(async () => {
    await finger.press([180, 300]);
    // The finger is lifted even if the button didn't appear, so that the next attempt doesn't
    // start with a finger already down.
    await save.waitFor({ timeout: 1500 }).finally(finger.lift);
  }).toPass();
  await save.tap();
  await page.getByRole('alertdialog').getByRole('button', { name: '保存' }).tap();
  await expect(page).toHaveTitle(/^shared clip/);
});

test('a video that fails says so and can be retried', async ({ page }) => {
  await open(page, 6);
  await expect(page.getByRole('alert')).toHaveText(/没有加载出来/);
  // The address is answered with a real clip only after the failure was shown, so the retry has
  // something to load.
  await page.route('**/pictures/none', (route) =>
    route.fulfill({ path: 'src/gallery/assets/clip.webm', contentType: 'video/webm' }),
  );
  await page.getByRole('button', { name: '重试', exact: true }).tap();
  await expect(page.getByRole('button', { name: '暂停' })).toBeVisible();
});
