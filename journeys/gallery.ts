import type { Page } from '@playwright/test';
import { test as journey } from './journey.ts';
import { galleryFolder } from './prepare.ts';

export { expect } from '@playwright/test';

/** For journeys in the developers' gallery, which has widgets in states that are rare in the app. */
export const test = journey.extend({ dist: galleryFolder });

/** Covers the lower part of the screen, as a phone's keyboard does. */
export async function openKeyboard(page: Page): Promise<void> {
  await page.evaluate(() => {
    const viewport = window.visualViewport as VisualViewport;
    Object.defineProperty(viewport, 'height', { value: 480 });
    viewport.dispatchEvent(new Event('resize'));
  });
}
