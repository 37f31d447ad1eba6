import { readFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.ts';

/** Makes the PNG icons. Run this after a change of public/app_icon.svg. */
const drawing = `data:image/svg+xml;base64,${readFileSync('public/app_icon.svg', 'base64')}`;

const browser = await chromium.launch({ executablePath: findChromium() });
for (const { file, size, scale = 1 } of [
  { file: 'icon_192.png', size: 192 },
  { file: 'icon_512.png', size: 512 },
  // Phones cut this icon to their own shape, so the letter needs a larger margin.
  { file: 'icon_maskable.png', size: 512, scale: 0.84 },
  { file: 'apple_touch_icon.png', size: 180 },
]) {
  const page = await browser.newPage({ viewport: { width: size, height: size } });
  await page.setContent(`
    <body style="margin: 0; background: #1ffd91">
      <img src="${drawing}" width="${size}" height="${size}" style="scale: ${scale}">
    </body>`);
  await page.screenshot({ path: `public/${file}` });
}
await browser.close();
