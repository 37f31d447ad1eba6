/*
 * Photographs three pages of the built app at phone size and joins them side by side in
 * screens.webp. All steps share one browser page, so their order matters: the log-in comes first,
 * and each entry of the list leaves its page ready for the picture taken right after it.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import sharp, { type OverlayOptions } from 'sharp';
import { logIn } from '../journeys/steps.ts';
import { startSandbox } from '../sandbox/server.ts';
import { findChromium } from './chromium.ts';

/** Draws the picture of the README from the built app. Run it when one of these pages looks different. */
const screens: ((page: Page) => Promise<unknown>)[] = [
  (page) => page.getByText('上车', { exact: true }).first().waitFor(),
  async (page) => {
    await page.goto('/route_detail_page?routeId=baoshi');
    await page.locator('[aria-busy="false"]:has(canvas)').waitFor();
  },
  async (page) => {
    await page.goto('/my_pet_home_page');
    await page.getByRole('button', { name: '荷叶獭' }).click();
    await page.getByRole('button', { name: '喂TA' }).waitFor();
  },
];
const personWithPets = '13800000004';
const width = 375;
const height = 812;
const gap = 25;

const folder = await mkdtemp(join(tmpdir(), 'peltra-screens-'));
/**
 * Port 0 lets the system pick a free port, so the address is only known from sandbox.url.
 */
const sandbox = await startSandbox({ port: 0, folder, dist: 'dist' });
const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage({
  baseURL: sandbox.url,
  viewport: { width, height },
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
});
await logIn(page, personWithPets);
const pictures: OverlayOptions[] = [];
for (const [index, show] of screens.entries()) {
  await show(page);
  await page.waitForLoadState('networkidle');
  pictures.push({ input: await page.screenshot(), left: index * (width + gap), top: 0 });
}
/**
 * The last picture has no gap after it: 3 × (375 + 25) − 25 gives a width of 1175. The gaps show
 * the transparent background.
 */
const frame = { width: screens.length * (width + gap) - gap, height };
await sharp({ create: { ...frame, channels: 4, background: '#0000' } })
  .composite(pictures)
  .webp({ quality: 80 })
  .toFile('screens.webp');
await browser.close();
await sandbox.stop();
await rm(folder, { recursive: true });
