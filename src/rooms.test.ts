/*
 * Checks the imports of the source files as text. A file's path gives its room, the room gives a
 * level, and an import may lead to the same room, to a lower level, or to the open part of another
 * room on the same level. The first test looks at '#/' imports. The second looks at relative ones,
 * which the first doesn't see, and keeps them inside their room.
 */
import { expect, it } from 'vitest';

/** From the ground up: a room may import itself and those before it. */
const ground = ['proto', 'platform', 'data', 'services', 'navigation', 'widgets'];
const top = ['app', 'gallery'];

const sources = import.meta.glob<string>(['./*/**/*.{ts,tsx}', '!./proto/gen/**'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

function levelOf(room: string): number {
  // The ground rooms have the levels 0 to 5, a feature such as search has 6, and the top rooms
  // have 7.
  if (ground.includes(room)) return ground.indexOf(room);
  return top.includes(room) ? ground.length + 1 : ground.length;
}

/** `together` is a wing of several rooms. */
function splitRoom(path: string): [room: string, inside: string] {
  const depth = path.startsWith('together/') ? 2 : 1;
  const parts = path.split('/');
  return [parts.slice(0, depth).join('/'), parts.slice(depth).join('/')];
}

/** Features open each other's routes and use what another one shares; all else of a feature is its own. */
function mayImport(from: string, target: string): boolean {
  const [room, inside] = splitRoom(target);
  if (room === from) return true;
  if (levelOf(room) !== levelOf(from)) return levelOf(room) < levelOf(from);
  // Reached only by two rooms of one level: search may import post/shared/brandSkins, but not
  // post/PostPage.
  return inside === 'routes' || inside.startsWith('shared/');
}

it('lets rooms import only what stands below them', () => {
  const broken = Object.entries(sources).flatMap(([file, text]) => {
    const [from] = splitRoom(file.slice('./'.length));
    return [...text.matchAll(/(?:from|import)\s*\(?\s*'#\/([^']+)'/g)]
      .map((match) => match[1] ?? '')
      .filter((target) => !mayImport(from, target))
      .map((target) => `${file} imports ${target}`);
  });
  expect(broken).toEqual([]);
});

it('lets no relative import leave its room', () => {
  const broken = Object.entries(sources).flatMap(([file, text]) => {
    const path = file.slice('./'.length);
    // From search/shared/a.ts, '../../post/b' resolves to /src/post/b, so its room is post instead
    // of search, and the import is reported.
    return [...text.matchAll(/(?:from|import)\s*\(?\s*'(\.[^']+)'/g)]
      .map((match) => new URL(match[1] ?? '', `file:///src/${path}`).pathname)
      .filter((target) => target.startsWith('/src/'))
      .map((target) => target.slice('/src/'.length))
      .filter((target) => splitRoom(target)[0] !== splitRoom(path)[0])
      .map((target) => `${file} imports ${target}`);
  });
  expect(broken).toEqual([]);
});
