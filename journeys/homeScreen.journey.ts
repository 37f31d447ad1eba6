import { mkdtemp, rm } from 'node:fs/promises';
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
  await page.getByRole('button', { name: '关于' }).click();
  await expect(page.getByText(`(${buildNumber})`)).toBeVisible();
}

// Without a network, the picture cache can't start and the chat retries.
test.use({
  serviceWorkers: 'allow',
  expectedErrors: /net::ERR_|Exception loading sqlite3 module/,
});

test('an installed app starts without a network, and is updated between two starts', async ({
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

  await first.stop();
  const second = await startSandbox({ port, folder: sandbox.folder, dist: releases[1] });
  const comeBackToTheApp = () =>
    page.evaluate(async () => {
      document.dispatchEvent(new Event('visibilitychange'));
      return (await navigator.serviceWorker.ready).waiting !== null;
    });
  await expect.poll(comeBackToTheApp, { timeout: 30_000 }).toBe(true);
  // These pages are opened for the first time, and the server no longer has their scripts.
  await openSettings(page);
  await expectRelease(page, '71');

  await second.stop();
  await page.close();
  const nextDay = await context.newPage();
  await nextDay.goto('/');
  await showTab(nextDay, '我的');
  await expect(nextDay.getByRole('listitem').getByText('攀岩')).toBeVisible();
  await openSettings(nextDay);
  await expectRelease(nextDay, '72');

  for (const folder of releases) await rm(folder, { recursive: true });
});
