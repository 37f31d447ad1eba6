import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, test as base, type Page } from '@playwright/test';
import { type Sandbox, startSandbox } from '../sandbox/server.ts';
import { logIn } from './steps.ts';

export { expect } from '@playwright/test';

interface JourneyFixtures {
  /** Each journey has its own backend with a new world. */
  sandbox: Sandbox;
  /** The folder of the built app. */
  dist: string;
  /** Makes the sandbox's people answer messages and walk near the user. */
  isLively: boolean;
  /** Errors that this journey causes on purpose, such as refused calls. */
  expectedErrors: RegExp;
  /** Opens the phone of another person, who is logged in. */
  openPhone: (cellphone: string) => Promise<Page>;
}

/** A journey fails on all console errors and unhandled rejections that aren't in `expectedErrors`. */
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
