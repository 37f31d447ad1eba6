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
  if (ground.includes(room)) return ground.indexOf(room);
  return top.includes(room) ? ground.length + 1 : ground.length;
}

/** Features open each other's routes; everything else of a feature is its own. */
function mayImport(from: string, target: string): boolean {
  const room = target.split('/')[0] ?? '';
  if (room === from) return true;
  if (levelOf(room) !== levelOf(from)) return levelOf(room) < levelOf(from);
  return target.endsWith('/routes');
}

it('lets rooms import only what stands below them', () => {
  const broken = Object.entries(sources).flatMap(([file, text]) => {
    const from = file.split('/')[1] ?? '';
    return [...text.matchAll(/(?:from|import)\s*\(?\s*'#\/([^']+)'/g)]
      .map((match) => match[1] ?? '')
      .filter((target) => !mayImport(from, target))
      .map((target) => `${file} imports ${target}`);
  });
  expect(broken).toEqual([]);
});
