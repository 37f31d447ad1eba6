import { defineConfig } from '@playwright/test';
import { findHeadlessChromium } from './scripts/chromium.ts';

export default defineConfig({
  testDir: 'journeys',
  testMatch: '*.journey.ts',
  globalSetup: './journeys/prepare.ts',
  fullyParallel: true,
  // Journeys also wait, so more than half of the processors are kept busy.
  workers: '65%',
  forbidOnly: Boolean(process.env.CI),
  // The list at the end names each journey that needed it as "flaky": that is a defect.
  retries: 1,
  // Only against a journey that hangs: a busy machine takes its time.
  timeout: 120_000,
  expect: { timeout: 10_000 },
  reporter: 'list',
  use: {
    // A tap on something that has gone beneath another page never succeeds. The slowest taps wait for a walk of 20 s.
    actionTimeout: 40_000,
    viewport: { width: 375, height: 812 },
    // Maps are drawn without a graphics card, and four times the dots take all processors.
    deviceScaleFactor: 1,
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    // Otherwise each journey copies the whole app into its browser. Journeys about the copy allow it.
    serviceWorkers: 'block',
    // Recording costs a third of the time.
    trace: 'on-first-retry',
    launchOptions: {
      executablePath: findHeadlessChromium(),
      // Each new renderer costs much time, and the empty first page would start one of its own.
      args: ['--renderer-process-limit=1'],
    },
  },
});
