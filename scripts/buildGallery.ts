import { rename } from 'node:fs/promises';
import { join } from 'node:path';
import { build } from 'vite';

/** Builds the developers' gallery as a separate site. The app doesn't contain it. */
export async function buildGallery(outDir: string): Promise<void> {
  await build({
    logLevel: 'error',
    build: { outDir, emptyOutDir: true, rollupOptions: { input: 'gallery.html' } },
  });
  await rename(join(outDir, 'gallery.html'), join(outDir, 'index.html'));
}
