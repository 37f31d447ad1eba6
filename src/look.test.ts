import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const bareColour = /#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})\b|\b(?:rgb|hsl)a?\([^)]*\)/gi;

it('names every colour of a page in tokens.css', () => {
  const files = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' }).filter(
    (file) => /\.(css|tsx?)$/.test(file) && !/^proto|tokens\.css$|\.test\.tsx?$/.test(file),
  );
  expect(files.length).toBeGreaterThan(100);
  const bare = files.flatMap((file) =>
    [...readFileSync(join(import.meta.dirname, file), 'utf8').matchAll(bareColour)].map(
      ([colour]) => `${file}: ${colour}`,
    ),
  );
  expect(bare).toEqual([]);
});
