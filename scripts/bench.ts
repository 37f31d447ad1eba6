/*
 * Runs the benchmarks one after another, so that they don't compete for the processor, and prints
 * each group of figures as soon as it is ready. Two servers share one temporary folder: the first
 * serves the app, the second a freshly built gallery. The recording and release benchmarks get no
 * server address, since they run Vite themselves. A single missed aim makes the exit code 1, but
 * the remaining benchmarks still run.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { startSandbox } from '../sandbox/server.ts';
import { printFigures, slowdown } from './bench/figures.ts';
import { measureLasting } from './bench/lasting.ts';
import { measureMaps } from './bench/maps.ts';
import { measureOpening } from './bench/opening.ts';
import { measureRecording } from './bench/recording.ts';
import { measureRelease } from './bench/release.ts';
import { measureScrolling } from './bench/scrolling.ts';
import { buildGallery } from './buildGallery.ts';
import { findChromium } from './chromium.ts';

const folder = await mkdtemp(join(tmpdir(), 'peltra-bench-'));
const sandbox = await startSandbox({ port: 0, folder });
const gallery = join(folder, 'gallery');
await buildGallery(gallery);
const galleryServer = await startSandbox({
  port: 0,
  folder: join(folder, 'gallery-data'),
  dist: gallery,
});
const browser = await chromium.launch({ executablePath: findChromium() });
const results: boolean[] = [];
try {
  console.log(`Processor slowed ${slowdown} times, 100 ms of latency, 9 Mbit/s.\n`);
  results.push(printFigures(await measureOpening(browser, sandbox.url)));
  results.push(printFigures(await measureLasting(browser, sandbox.url)));
  results.push(printFigures(await measureScrolling(browser, sandbox.url, galleryServer.url)));
  results.push(printFigures(await measureMaps(browser, galleryServer.url)));
  results.push(printFigures(await measureRecording(browser)));
  results.push(printFigures(await measureRelease()));
} finally {
  // The folder goes last, because both servers were given their data folders inside it.
  await browser.close();
  await Promise.all([sandbox, galleryServer].map((server) => server.stop()));
  await rm(folder, { recursive: true, force: true });
}
// Setting the code instead of calling `process.exit` lets pending output finish.
if (results.includes(false)) process.exitCode = 1;
