import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

/** These files are useless offline: they store new pictures or show policies. The import map is part of the page. */
const neededOnlineOnly = /pictureKeeper|sqlite3|FilePreview|pdf\.worker|bcmap|importmap/;

/** Writes the service worker that caches all files of the build. */
export function offlineCopy(backendPaths: readonly string[]): Plugin {
  return {
    name: 'offline-copy',
    apply: 'build',
    enforce: 'post',
    generateBundle(_, bundle) {
      const names = Object.keys(bundle).filter(
        (name) => name !== 'index.html' && !neededOnlineOnly.test(name),
      );
      const page = bundle['index.html'];
      // The gallery for developers needs the network.
      if (page?.type !== 'asset') return;
      const publicNames = readdirSync('public');
      // The page contains the hashes of all scripts.
      const hash = createHash('sha256').update(page.source);
      for (const name of publicNames) hash.update(readFileSync(`public/${name}`));
      const version = hash.digest('hex').slice(0, 12);
      // By this, the service worker knows the page of its own version.
      page.source = String(page.source).replace(
        '</head>',
        `<meta name="version" content="${version}" />\n  </head>`,
      );
      const constants = {
        version,
        files: [...names, ...publicNames].map((name) => `/${name}`),
        backendPaths,
      };
      this.emitFile({
        type: 'asset',
        fileName: 'service-worker.js',
        source: [
          ...Object.entries(constants).map(
            ([name, value]) => `const ${name} = ${JSON.stringify(value)};`,
          ),
          readFileSync('src/app/startup/serviceWorker.js', 'utf8'),
        ].join('\n'),
      });
    },
  };
}
