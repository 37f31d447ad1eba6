import { mkdtemp, rename, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { test as journey } from './journey.ts';

export { expect } from '@playwright/test';

/** Journeys through the developers' gallery, where widgets stand that no page shows alone. */
export const test = journey.extend<object, { gallery: string }>({
  gallery: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the fixtures from the pattern
    async ({}, use) => {
      const outDir = await mkdtemp(join(tmpdir(), 'peltra-gallery-'));
      await build({
        logLevel: 'warn',
        build: { outDir, emptyOutDir: true, rollupOptions: { input: 'gallery.html' } },
      });
      await rename(join(outDir, 'gallery.html'), join(outDir, 'index.html'));
      await use(outDir);
      await rm(outDir, { recursive: true, force: true });
    },
    { scope: 'worker' },
  ],
  dist: ({ gallery }, use) => use(gallery),
});
