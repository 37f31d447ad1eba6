import { expect, it } from 'vitest';

/** A folder may import itself and those before it. */
const base = ['proto', 'platform', 'data', 'services', 'navigation', 'widgets'];
const top = ['app', 'gallery'];

const sources = import.meta.glob<string>(['./*/**/*.{ts,tsx}', '!./proto/gen/**'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

function levelOf(folder: string): number {
  if (base.includes(folder)) return base.indexOf(folder);
  return top.includes(folder) ? base.length + 1 : base.length;
}

/** `together` is a group of several features. */
function splitPath(path: string): [folder: string, inside: string] {
  const depth = path.startsWith('together/') ? 2 : 1;
  const parts = path.split('/');
  return [parts.slice(0, depth).join('/'), parts.slice(depth).join('/')];
}

/** Features open each other's routes and use what another one shares; all else of a feature is its own. */
function mayImport(from: string, target: string): boolean {
  const [folder, inside] = splitPath(target);
  if (folder === from) return true;
  if (levelOf(folder) !== levelOf(from)) return levelOf(folder) < levelOf(from);
  return inside === 'routes' || inside.startsWith('shared/');
}

it('lets folders import only those before them', () => {
  const broken = Object.entries(sources).flatMap(([file, text]) => {
    const [from] = splitPath(file.slice('./'.length));
    return [...text.matchAll(/(?:from|import)\s*\(?\s*'#\/([^']+)'/g)]
      .map((match) => match[1] ?? '')
      .filter((target) => !mayImport(from, target))
      .map((target) => `${file} imports ${target}`);
  });
  expect(broken).toEqual([]);
});

it('lets no relative import leave its folder', () => {
  const broken = Object.entries(sources).flatMap(([file, text]) => {
    const path = file.slice('./'.length);
    return [...text.matchAll(/(?:from|import)\s*\(?\s*'(\.[^']+)'/g)]
      .map((match) => new URL(match[1] ?? '', `file:///src/${path}`).pathname)
      .filter((target) => target.startsWith('/src/'))
      .map((target) => target.slice('/src/'.length))
      .filter((target) => splitPath(target)[0] !== splitPath(path)[0])
      .map((target) => `${file} imports ${target}`);
  });
  expect(broken).toEqual([]);
});
