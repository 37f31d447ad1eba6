/*
 * Speeds up the first view of the home tab. From one list of modules, it answers whether a module
 * belongs to the home tab's import graph, and it puts an inline script into the built page that
 * preloads the chunks and styles of these modules. The script runs in the browser and decides
 * there whether to load them.
 */
import { resolve } from 'node:path';
import type { Plugin, Rolldown } from 'vite';

/** Modules that the home tab needs for its first view. */
const homeModules = [
  'src/app/tabs/MainTabPage.tsx',
  'src/feed/home/HomeTabPage.tsx',
  'src/proto/gen/peltra/peltra_pb.ts',
  'src/club/state/clubMessageSummaries.ts',
  'src/club/state/clubRepository.ts',
  'src/together/location/cityChooser.ts',
];

export interface ModuleGraph {
  getModuleInfo(id: string): { importedIds: readonly string[] } | null;
}

/**
 * Filled by the first call and kept for the whole process. Later calls ignore their graph, so the
 * first one must come when the imports of all modules are known.
 */
let homeParts: Set<string> | undefined;

/** Whether the home tab imports the module, directly or through others. */
export function isNeededAtHome(id: string, graph: ModuleGraph): boolean {
  homeParts ??= followImports(
    homeModules.map((file) => resolve(file)),
    graph,
  );
  return homeParts.has(id);
}

function followImports(ids: readonly string[], graph: ModuleGraph): Set<string> {
  const found = new Set(ids);
  // A Set also visits the items that are added during the loop, so this reaches indirect imports.
  // Cycles end, because a known id isn't added again.
  for (const id of found) {
    for (const imported of graph.getModuleInfo(id)?.importedIds ?? []) found.add(imported);
  }
  return found;
}

/**
 * Signed-in people start at the home tab, so its scripts load in parallel with those of the start. For others, the
 * start stays small.
 */
export function preloadHome(): Plugin {
  return {
    name: 'preload-home',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        // Files that the page already mentions need no second link.
        const files = listFiles(bundle).filter((file) => !html.includes(file));
        const addresses = JSON.stringify(files.map((file) => `/${file}`));
        // This inserts the source text of askForHome into the page, so that function can't use
        // anything declared outside of it.
        const script = `(${askForHome})(${addresses})`;
        return html.replace('</head>', `<script>${script}</script>\n  </head>`);
      },
    },
  };
}

function listFiles(bundle: Rolldown.OutputBundle): string[] {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
  const files = new Set<string>();
  const add = (chunk: Rolldown.OutputChunk | undefined) => {
    if (!chunk || files.has(chunk.fileName)) return;
    files.add(chunk.fileName);
    for (const style of chunk.viteMetadata?.importedCss ?? []) files.add(style);
    // Only static imports are followed. Chunks behind a dynamic import still load on demand.
    for (const name of chunk.imports) add(chunks.find(({ fileName }) => fileName === name));
  };
  for (const module of homeModules) {
    add(chunks.find(({ moduleIds }) => moduleIds.some((id) => id.endsWith(module))));
  }
  return [...files];
}

/** Runs in the page, before any other script. */
function askForHome(addresses: string[]): void {
  let isSignedIn = false;
  // Reading localStorage throws if the browser blocks storage. The visitor then counts as signed
  // out, and nothing is preloaded.
  try {
    isSignedIn = location.pathname === '/' && localStorage.getItem('signed-in') !== null;
  } catch {}
  if (!isSignedIn) return;
  for (const href of addresses) {
    const link = document.createElement('link');
    const isStyle = href.endsWith('.css');
    link.rel = isStyle ? 'preload' : 'modulepreload';
    link.as = isStyle ? 'style' : 'script';
    // An empty value means a CORS request without credentials for other origins. The browser
    // reuses a preloaded file only if the later request has the same mode.
    link.crossOrigin = '';
    link.href = href;
    document.head.append(link);
  }
}
