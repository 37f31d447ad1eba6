/*
 * Builds the gallery into a temporary folder, serves it from a sandbox on a free port and prints
 * what measureMaps returns for it. The build has to finish first, as the sandbox serves its
 * output.
 */
import { mkdtemp } from 'node:fs/promises';
import { chromium } from '@playwright/test';
import { startSandbox } from '../sandbox/server.ts';
import { measureMaps } from './bench/maps.ts';
import { buildGallery } from './buildGallery.ts';
import { findChromium } from './chromium.ts';

await buildGallery('/tmp/gallerymap');
const sandbox = await startSandbox({
  port: 0,
  folder: await mkdtemp('/tmp/peltra-bench-'),
  dist: '/tmp/gallerymap',
});
const browser = await chromium.launch({ executablePath: findChromium() });
console.log(await measureMaps(browser, sandbox.url));
await browser.close();
await sandbox.stop();
