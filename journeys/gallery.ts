import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { buildGallery } from '../scripts/buildGallery.ts';
import { test as journey } from './journey.ts';

export { expect } from '@playwright/test';

/** For journeys in the developers' gallery, which has widgets in states that are rare in the app. */
export const test = journey.extend<object, { gallery: string }>({
  gallery: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the fixtures from the pattern
    async ({}, use) => {
      const outDir = await mkdtemp(join(tmpdir(), 'peltra-gallery-'));
      await buildGallery(outDir);
      await use(outDir);
      await rm(outDir, { recursive: true, force: true });
    },
    { scope: 'worker' },
  ],
  dist: ({ gallery }, use) => use(gallery),
});

/** Covers the lower part of the screen, as a phone's keyboard does. */
export async function openKeyboard(page: Page): Promise<void> {
  await page.evaluate(() => {
    const viewport = window.visualViewport as VisualViewport;
    Object.defineProperty(viewport, 'height', { value: 480 });
    viewport.dispatchEvent(new Event('resize'));
  });
}
