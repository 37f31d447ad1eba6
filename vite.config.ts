import { readFileSync } from 'node:fs';
import { relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import prefresh from '@prefresh/vite';
import { defineConfig } from 'vitest/config';
import { contentPolicy } from './scripts/contentPolicy.ts';
import { messageTables } from './scripts/messageTables.ts';
import { offlineCopy } from './scripts/offlineCopy.ts';
import { isNeededAtHome, type ModuleGraph, preloadHome } from './scripts/preloadHome.ts';

const sandboxPort = process.env.SANDBOX_PORT ?? '8787';

/** What the backend answers at the app's own address; all other paths are pages of the app. */
const backendPaths = [
  '/api',
  '/objects',
  '/pictures',
  '/agreements',
  '/protocol',
  '/pages',
  '/route-team-invitation',
  '/map',
  '/static',
  '/wechat',
  '/sandbox',
  '/im',
  '/mqtt',
];

/** Of these, what stays open. */
const liveLinkPaths = ['/im', '/mqtt'];

/** The launch screen is there before any script or picture is loaded. */
const launchPicture = {
  name: 'launch-picture',
  transformIndexHtml: (html: string) =>
    html.replace(/<!-- (\S+\.svg) -->/, (_, file) => readFileSync(file, 'utf8')),
};

/**
 * Styles above the launch screen would hold it back until they have come. Below it each one holds back
 * the next, so all are asked for at once. Styles that load later follow them, as in development.
 */
const stylesBelowLaunchScreen = {
  name: 'styles-below-launch-screen',
  apply: 'build' as const,
  transform: {
    filter: { id: /vite\/preload-helper/ },
    handler(code: string) {
      if (!code.includes('document.head.appendChild')) throw new Error('the loader has changed');
      return code.replace('document.head.appendChild', 'document.body.appendChild');
    },
  },
  transformIndexHtml: {
    order: 'post' as const,
    handler(html: string) {
      const links = html.match(/<link rel="stylesheet"[^>]*>/g) ?? [];
      const page = links.reduce(
        (rest, link) => rest.replace(link, link.replace('"stylesheet"', '"preload" as="style"')),
        html,
      );
      return page.replace('\n  </body>', `\n    ${links.join('\n    ')}$&`);
    },
  },
};

/** From the weakest to the strongest. Pages are in none, which wins over all. */
const layers = {
  libraries: /node_modules|^src\/platform\//,
  widgets: /^src\/widgets\//,
  shared: /\/shared\//,
};

/** A page's own style wins over a widget's, in whichever order the files load. */
const cascadeLayers = {
  name: 'cascade-layers',
  enforce: 'pre' as const,
  transform: {
    filter: { id: /\.css($|\?)/ },
    handler(code: string, id: string) {
      const path = relative(import.meta.dirname, id);
      const layer = Object.entries(layers).find(([, files]) => files.test(path))?.[0];
      return layer && `@layer ${Object.keys(layers)};\n@layer ${layer} {\n${code}\n}`;
    },
  },
};

/** Written against React's interface, run by a smaller library: it halves the start on a cheap phone. */
const preact = {
  'react-dom/client': 'preact/compat/client',
  'react-dom': 'preact/compat',
  'react/jsx-runtime': 'preact/jsx-runtime',
  'react/jsx-dev-runtime': 'preact/jsx-runtime',
  react: 'preact/compat',
};

/**
 * On a phone each file costs time, and so does what a page loads without a need. The first three are every
 * start; "messages" and "home" are all that the home tab needs besides, and nothing else. Other pages share "widgets" and
 * "shared", and each adds a file of its own. None is large: a word that changes renews the file that it
 * stands in, on every phone.
 */
const chunks = [
  { name: 'libraries', test: /node_modules|rolldown/, tags: ['$initial' as const] },
  {
    name: 'ground',
    test: /src\/(proto|platform|data|services|navigation|widgets)\/|\/routes\.ts/,
    tags: ['$initial' as const],
  },
  {
    name: 'start',
    test: /index\.html|src\/(main|app\/(splash|login)\/(?!CellphoneEntry|Sms))/,
  },
  { name: 'login', test: /src\/app\/login\// },
  { name: 'messages', test: /proto\/gen\/(peltra\/peltra|brand)_pb/ },
  {
    name: (id: string, graph: ModuleGraph) => (isNeededAtHome(id, graph) ? 'home' : null),
    test: /src\/|node_modules/,
  },
  {
    name: 'widgets',
    test: /node_modules|src\/(platform|data|services|navigation|widgets)\//,
    minShareCount: 2,
  },
  { name: 'shared', test: /\/shared\//, minShareCount: 2 },
].map((group, place, { length }) => ({ ...group, priority: length - place }));

const developmentTest = 'sandbox/devServer.test.ts';

export default defineConfig({
  plugins: [
    await prefresh(),
    launchPicture,
    cascadeLayers,
    stylesBelowLaunchScreen,
    preloadHome(),
    messageTables(),
    contentPolicy(),
    offlineCopy(backendPaths),
  ],
  resolve: {
    alias: { '#': fileURLToPath(new URL('./src', import.meta.url)), ...preact },
  },
  oxc: { jsx: { runtime: 'automatic', importSource: 'react' } },
  server: {
    // As the built app comes; without it no page of the sandbox can reach a window that it has opened.
    headers: { 'Cross-Origin-Opener-Policy': 'same-origin' },
    // The backend names files by the host that it was asked at, and the browser keeps to one host.
    proxy: Object.fromEntries(
      backendPaths.map((path) => [
        path,
        {
          target: `http://localhost:${sandboxPort}`,
          changeOrigin: false,
          ws: liveLinkPaths.includes(path),
        },
      ]),
    ),
  },
  build: {
    target: ['chrome111', 'ios16.4', 'firefox128'],
    assetsInlineLimit: 2048,
    // Without it each script names others by their hashes, and one changed word renames them all.
    chunkImportMap: true,
    rolldownOptions: {
      preserveEntrySignatures: false,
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
    silent: 'passed-only',
    // The first test of a file also waits for what the file loads, on a machine that may be busy.
    testTimeout: 20_000,
    expect: { poll: { timeout: 10_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'app',
          include: ['src/**/*.test.{ts,tsx}', 'sandbox/**/*.test.ts'],
          exclude: [developmentTest],
          // Files share what has been read and compiled, but no state: a third of the processor time.
          pool: 'vmThreads',
        },
      },
      // Vite reads its settings in ways that no such thread has.
      { extends: true, test: { name: 'development', include: [developmentTest] } },
    ],
  },
});
