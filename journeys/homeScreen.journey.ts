import { cp, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { build } from 'vite';
import { startSandbox } from '../sandbox/server.ts';
import { expect, test } from './journey.ts';
import { logIn, member, openSettings, showTab } from './steps.ts';

/** Builds the app as for a release. Returns its folder. */
async function buildRelease(buildNumber: string): Promise<string> {
  const outDir = await mkdtemp(join(tmpdir(), `peltra-release-${buildNumber}-`));
  process.env.VITE_BUILD_NUMBER = buildNumber;
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: true } });
  return outDir;
}

async function expectRelease(page: Page, buildNumber: string): Promise<void> {
  await openSettings(page);
  await page.getByRole('button', { name: '关于' }).click();
  await expect(page.getByText(`(${buildNumber})`)).toBeVisible();
}

/** Brings the app to the front, which looks for a new version. Returns true if it could be copied. */
const comeBack = (page: Page) =>
  page.evaluate(async () => {
    const copy = await navigator.serviceWorker.ready;
    const found = new Promise<ServiceWorker | null>((resolve) => {
      copy.addEventListener('updatefound', () => resolve(copy.installing), { once: true });
    });
    document.dispatchEvent(new Event('visibilitychange'));
    // The browser also looks by itself, some time after a start. Then nothing new is found here.
    const worker = copy.waiting ?? copy.installing ?? (await found);
    if (worker?.state === 'installing') {
      await new Promise((resolve) => worker.addEventListener('statechange', resolve));
    }
    return worker?.state === 'installed';
  });

/** What earlier versions of the app left on a phone that has copied a release too early. */
const putPagesInPlaceOfScripts = (page: Page) =>
  page.evaluate(async () => {
    const [name = ''] = await caches.keys();
    const copy = await caches.open(name);
    const headers = { 'Content-Type': 'text/html' };
    for (const { url } of await copy.keys())
      if (url.endsWith('.js')) await copy.put(url, new Response('', { headers }));
  });

// Without a network, the picture cache can't start and the chat retries.
test.use({
  serviceWorkers: 'allow',
  expectedErrors: /net::ERR_|Exception loading sqlite3 module/,
});

test('an installed app starts without a network, and is updated when the server has all of a release', async ({
  page,
  context,
  sandbox,
}) => {
  // Builds the app twice.
  test.slow();
  const releases = [await buildRelease('71'), await buildRelease('72')];
  const port = Number(new URL(sandbox.url).port);
  await sandbox.stop();
  const first = await startSandbox({ port, folder: sandbox.folder, dist: releases[0] });

  await logIn(page, member);
  const devTools = await context.newCDPSession(page);
  const { installabilityErrors } = await devTools.send('Page.getInstallabilityErrors');
  // Some browsers run journeys in a private window.
  const errorIds = installabilityErrors.map(({ errorId }) => errorId);
  expect(errorIds.filter((id) => id !== 'in-incognito')).toEqual([]);
  await page.waitForFunction(() => navigator.serviceWorker.controller);

  // The release reaches the server step by step.
  const [old, next] = releases as [string, string];
  for (const part of ['service-worker.js', 'assets']) {
    await cp(join(next, part), join(old, part), { recursive: true });
    expect(await comeBack(page)).toBe(false);
  }
  await first.stop();
  const second = await startSandbox({ port, folder: sandbox.folder, dist: next });
  // These pages are opened for the first time, and the server no longer has their scripts.
  await expectRelease(page, '71');
  await putPagesInPlaceOfScripts(page);
  expect(await comeBack(page)).toBe(true);

  await second.stop();
  await page.close();
  const nextDay = await context.newPage();
  await nextDay.goto('/');
  await showTab(nextDay, '我的');
  await expect(nextDay.getByRole('listitem').getByText('攀岩')).toBeVisible();
  await expectRelease(nextDay, '72');

  for (const folder of releases) await rm(folder, { recursive: true });
});
