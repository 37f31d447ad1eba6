import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

/** Without a network there are no new pictures to keep. */
const neededOnlineOnly = /pictureKeeper|sqlite3/;

/** Writes the service worker that keeps every file of the build on the phone. */
export function offlineCopy(): Plugin {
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
      const version = createHash('sha256').update(page.source).digest('hex').slice(0, 12);
      const files = ['', ...names, ...readdirSync('public')].map((name) => `/${name}`);
      this.emitFile({
        type: 'asset',
        fileName: 'service-worker.js',
        source: [
          `const version = ${JSON.stringify(version)};`,
          `const files = ${JSON.stringify(files)};`,
          readFileSync('src/app/startup/serviceWorker.js', 'utf8'),
        ].join('\n'),
      });
    },
  };
}
