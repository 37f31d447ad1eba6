import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const bareColour = /#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})\b|\b(?:rgb|hsl)a?\([^)]*\)/gi;

const files = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' }).filter(
  (file) => /\.(css|tsx?)$/.test(file) && !/^proto|\.test\.tsx?$/.test(file),
);

function findInFiles(pattern: RegExp, home: string): string[] {
  return files
    .filter((file) => !file.endsWith(home))
    .flatMap((file) =>
      [...readFileSync(join(import.meta.dirname, file), 'utf8').matchAll(pattern)].map(
        ([found]) => `${file}: ${found}`,
      ),
    );
}

it('names every colour of a page in tokens.css', () => {
  expect(files.length).toBeGreaterThan(100);
  expect(findInFiles(bareColour, 'tokens.css')).toEqual([]);
});

it('sets the effect of a sideways swipe only on the outermost scroller', () => {
  expect(findInFiles(/overscroll-behavior(-x)?:.*/g, 'base.css')).toEqual([]);
});

it('styles nothing by any neighbour before it: each row that comes would style the whole list anew', () => {
  expect(findInFiles(/\* \+ [^;{}\d(]*\{/g, 'tokens.css')).toEqual([]);
});
