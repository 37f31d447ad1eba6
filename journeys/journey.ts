import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, test as base, type Page } from '@playwright/test';
import { type Sandbox, startSandbox } from '../sandbox/server.ts';
import { logIn } from './steps.ts';

export { expect } from '@playwright/test';

interface JourneyFixtures {
  /** A backend of this journey's own, with a fresh world. */
  sandbox: Sandbox;
  /** The folder of the built app. */
  dist: string;
  /** The sandbox's people answer when somebody writes to them, and go out when somebody else does. */
  isLively: boolean;
  /** Matches what this journey provokes on purpose, such as a refused call. */
  expectedErrors: RegExp;
  /** Somebody else's phone, on which they are logged in. */
  openPhone: (cellphone: string) => Promise<Page>;
}

/** A journey fails on any console error or unhandled rejection that it did not announce. */
export const test = base.extend<JourneyFixtures>({
  expectedErrors: [/(?!)/, { option: true }],
  dist: ['dist', { option: true }],
  isLively: [false, { option: true }],
  sandbox: async ({ dist, isLively }, use) => {
    const folder = await mkdtemp(join(tmpdir(), 'peltra-journey-'));
    const sandbox = await startSandbox({ port: 0, folder, dist, isLively });
    await use(sandbox);
    await sandbox.stop();
    await rm(folder, { recursive: true, force: true });
  },
  baseURL: async ({ sandbox }, use) => use(sandbox.url),
  openPhone: async ({ browser, baseURL }, use) => {
    const contexts: BrowserContext[] = [];
    await use(async (cellphone) => {
      const context = await browser.newContext({ baseURL });
      contexts.push(context);
      const phone = await context.newPage();
      await logIn(phone, cellphone);
      return phone;
    });
    for (const context of contexts) await context.close();
  },
  page: async ({ page, expectedErrors }, use) => {
    const errors: string[] = [];
    watchErrors(page, errors);
    await use(page);
    const unexpected = errors.filter((text) => !expectedErrors.test(text));
    if (unexpected.length) throw new Error(`errors in the browser:\n${unexpected.join('\n')}`);
  },
});

function watchErrors(page: Page, errors: string[]): void {
  page.on('pageerror', (error) => errors.push(`${error.name}: ${error.message}`));
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(message.text());
  });
}
