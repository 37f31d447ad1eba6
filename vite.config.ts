import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import prefresh from '@prefresh/vite';
import { defineConfig } from 'vitest/config';
import { contentPolicy } from './scripts/contentPolicy.ts';
import { offlineCopy } from './scripts/offlineCopy.ts';

const sandboxPort = process.env.SANDBOX_PORT ?? '8787';

/** What the backend answers at the app's own address; all other paths are pages of the app. */
const backendPaths = [
  '/api',
  '/objects',
  '/pictures',
  '/agreements',
  '/pages',
  '/static',
  '/wechat',
  '/sandbox',
];

/** The launch screen is there before any script or picture is loaded. */
const launchPicture = {
  name: 'launch-picture',
  transformIndexHtml: (html: string) =>
    html.replace(/<!-- (\S+\.svg) -->/, (_, file) => readFileSync(file, 'utf8')),
};

/** Written against React's interface, run by a smaller library: it halves the start on a cheap phone. */
const preact = {
  'react-dom/client': 'preact/compat/client',
  'react-dom': 'preact/compat',
  'react/jsx-runtime': 'preact/jsx-runtime',
  'react/jsx-dev-runtime': 'preact/jsx-runtime',
  react: 'preact/compat',
};

/** On a phone each file costs time: what every start needs is one, and what leads to a campaign another. */
const chunks = [
  { name: 'start', test: /src\/(main|app\/(splash|login)\/)/, priority: 2 },
  {
    name: 'campaigns',
    test: /src\/(app\/tabs\/MainTab|feed\/home\/HomeTab|post\/detail\/PostDetail)Page|cityChooser/,
    priority: 1,
  },
];

export default defineConfig({
  plugins: [await prefresh(), launchPicture, contentPolicy(), offlineCopy(backendPaths)],
  resolve: {
    alias: { '#': fileURLToPath(new URL('./src', import.meta.url)), ...preact },
  },
  oxc: { jsx: { runtime: 'automatic', importSource: 'react' } },
  server: {
    // The backend names files by the host that it was asked at, and the browser keeps to one host.
    proxy: Object.fromEntries(
      backendPaths.map((path) => [
        path,
        { target: `http://localhost:${sandboxPort}`, changeOrigin: false },
      ]),
    ),
  },
  build: {
    target: 'chrome111',
    assetsInlineLimit: 2048,
    rolldownOptions: {
      output: { codeSplitting: { groups: chunks } },
      // Loading a part late still pays where its chunk has another part that is needed at once.
      checks: {
        ineffectiveDynamicImport: false,
        moduleLevelDirective: false,
        pluginTimings: false,
      },
    },
  },
  test: {
    include: ['src/**/*.test.{ts,tsx}', 'sandbox/**/*.test.ts'],
    silent: 'passed-only',
  },
});
