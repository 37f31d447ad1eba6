/*
 * Builds the app once unchanged and once more for each page with a single character replaced, all
 * in memory. Files that are new or differ from the first build count as the download, so a change
 * that spreads to other chunks, for instance through hashed names in imports, raises the figure.
 */
import { gzipSync } from 'node:zlib';
import { build, type Plugin, type Rolldown } from 'vite';
import type { Figure } from './figures.ts';

/** Pages from different chunks. */
const pages = [
  'app/login/CellphoneEntryPage.tsx',
  'feed/home/HomeTabPage.tsx',
  'post/detail/joining/JoinBar.tsx',
  'profile/settings/SettingsPage.tsx',
];

/** Measures the download of an update in which one word of a page has changed. */
export async function measureRelease(): Promise<Figure[]> {
  const before = await buildApp();
  const figures: Figure[] = [];
  for (const file of pages) {
    const after = await buildApp(changeWord(file));
    // A name that the first build lacks gives undefined, which counts as changed, too.
    const changed = [...after].filter(([name, content]) => !before.get(name)?.equals(content));
    const size = changed.reduce((sum, [, content]) => sum + gzipSync(content).length, 0) / 1000;
    const name = `a changed word in ${file.split('/').at(-1)}`;
    figures.push({ name, unit: 'kB', values: [size], aim: 30 });
  }
  return figures;
}

/** Returns the files of the build that a phone downloads, by name. */
async function buildApp(...plugins: Plugin[]): Promise<Map<string, Buffer>> {
  const result = (await build({
    logLevel: 'warn',
    build: { write: false },
    plugins,
  })) as Rolldown.RolldownOutput;
  return new Map(
    result.output
      .filter(({ fileName }) => fileName !== 'importmap.json')
      .map((file) => [file.fileName, Buffer.from(file.type === 'chunk' ? file.code : file.source)]),
  );
}

function changeWord(file: string): Plugin {
  // Runs before other plugins, so it sees the source as written.
  return {
    name: 'change-word',
    enforce: 'pre',
    transform(code, id) {
      if (!id.endsWith(`/src/${file}`)) return;
      // Without the `g` flag, only the first Chinese character changes: 登录 would become 新录. If
      // that character is already 新, nothing changes and the build fails, rather than report a
      // download of zero.
      const changed = code.replace(/\p{Script=Han}/u, '新');
      if (changed === code) throw new Error(`no word to change in ${file}`);
      return { code: changed, map: null };
    },
  };
}
