import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';
import { offlineCopy } from './scripts/offlineCopy.ts';

const sandboxPort = process.env.SANDBOX_PORT ?? '8787';

/** What the backend answers at the app's own address; all other paths are pages of the app. */
const backendPaths = [
  '/api',
  '/objects',
  '/pictures',
  '/agreements',
  '/pages',
  '/wechat',
  '/sandbox',
];

/** The launch screen is there before any script or picture is loaded. */
const launchPicture = {
  name: 'launch-picture',
  transformIndexHtml: (html: string) =>
    html.replace(/<!-- (\S+\.svg) -->/, (_, file) => readFileSync(file, 'utf8')),
};

export default defineConfig({
  plugins: [react(), launchPicture, offlineCopy(backendPaths)],
  resolve: { alias: { '#': fileURLToPath(new URL('./src', import.meta.url)) } },
  server: {
    proxy: Object.fromEntries(
      backendPaths.map((path) => [path, `http://localhost:${sandboxPort}`]),
    ),
  },
  build: { target: 'chrome111', assetsInlineLimit: 2048 },
  test: {
    include: ['src/**/*.test.{ts,tsx}', 'sandbox/**/*.test.ts'],
    silent: 'passed-only',
  },
});
