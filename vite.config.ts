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

/** Paths of the backend on the app's own host. All other paths are pages of the app. */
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

/** The paths among these that use WebSockets. */
const liveLinkPaths = ['/im', '/mqtt'];

/** Inlines the picture of the launch screen, so that it appears before any script or picture is loaded. */
const launchPicture = {
  name: 'launch-picture',
  transformIndexHtml: (html: string) =>
    html.replace(/<!-- (\S+\.svg) -->/, (_, file) => readFileSync(file, 'utf8')),
};

/**
 * Moves the styles below the launch screen, since they would delay it. There, each style sheet would wait for the one
 * before, so the page preloads all of them at once. Styles that load later are added after them, as in development.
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

/** From the weakest to the strongest. Styles of pages are in no layer, which wins over all layers. */
const layers = {
  libraries: /node_modules|^src\/platform\//,
  widgets: /^src\/widgets\//,
  shared: /\/shared\//,
};

/** Lets the style of a page win over that of a widget, whatever the order of the files. */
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

/** Preact has the same interface as React and halves the start time on a cheap phone. */
const preact = {
  'react-dom/client': 'preact/compat/client',
  'react-dom': 'preact/compat',
  'react/jsx-runtime': 'preact/jsx-runtime',
  'react/jsx-dev-runtime': 'preact/jsx-runtime',
  react: 'preact/compat',
};

/**
 * Each file costs time on a phone, and so does code that a page doesn't need. Each start loads the first three bundles.
 * The home tab also needs "messages", "home" and "home-parts", and nothing else. Other pages share "widgets" and
 * "shared", and each has a file of its own. No bundle is large, since each change makes all phones download its bundle
 * again.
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
  // Words change in features more often than in widgets, so a changed word downloads the smaller "home" only.
  {
    name: (id: string, graph: ModuleGraph) => (isNeededAtHome(id, graph) ? 'home-parts' : null),
    test: /node_modules|src\/(platform|data|services|navigation|widgets)\//,
  },
  {
    name: (id: string, graph: ModuleGraph) => (isNeededAtHome(id, graph) ? 'home' : null),
    test: /src\//,
  },
  {
    name: 'widgets',
    test: /node_modules|src\/(platform|data|services|navigation|widgets)\//,
    minShareCount: 2,
  },
  { name: 'shared', test: /\/shared\//, minShareCount: 2 },
].map((group, place, { length }) => ({ ...group, priority: length - place }));

/**
 * Each has a process of its own: Vite can't load its config in a thread of the other tests, and the many messages of a
 * chat take twice as long there.
 */
const slowerInThreads = ['sandbox/devServer.test.ts', 'src/platform/chat/openChatClient.test.ts'];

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
    // The same header as in production. Without it, pages of the sandbox can't reach windows that they have opened.
    headers: { 'Cross-Origin-Opener-Policy': 'same-origin' },
    // Keep the host: the backend uses it in the URLs of files, and the browser must stay on one host.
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
    // Without it, each script contains the hashes of others, and one changed word renames all of them.
    chunkImportMap: true,
    rolldownOptions: {
      preserveEntrySignatures: false,
      output: { codeSplitting: { groups: chunks } },
      // A dynamic import is still useful if another part of its chunk is needed at once.
      checks: {
        ineffectiveDynamicImport: false,
        moduleLevelDirective: false,
        pluginTimings: false,
      },
    },
  },
  test: {
    silent: 'passed-only',
    // The first test of a file also waits for its imports, which is slow on a busy machine.
    testTimeout: 20_000,
    expect: { poll: { timeout: 10_000 } },
    projects: [
      // Vitest starts projects in the order of their names, and these tests take longest.
      { extends: true, test: { name: 'alone', include: slowerInThreads } },
      {
        extends: true,
        test: {
          name: 'app',
          include: ['src/**/*.test.{ts,tsx}', 'sandbox/**/*.test.ts'],
          exclude: slowerInThreads,
          // Test files share compiled modules but no state. This takes a third of the processor time.
          pool: 'vmThreads',
        },
      },
    ],
  },
});
