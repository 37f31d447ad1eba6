/*
 * Compares the classes that the style sheets define with those that the components use, both as
 * strings such as `ticket/actions/ticketMenu.module.css: menu`, and fails for a name found on one
 * side only.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, it } from 'vitest';

const files = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' });
const read = (file: string) => readFileSync(join(import.meta.dirname, file), 'utf8');

function listClasses(sheet: string): string[] {
  // Without this, the dot in `url(a.svg)` or in a comment would count as the start of a class.
  const selectors = read(sheet).replace(
    /\/\*[\s\S]*?\*\/|:global\([^)]*\)|url\([^)]*\)|"[^"]*"/g,
    '',
  );
  return [...selectors.matchAll(/\.([a-z]\w*)/gi)].map(([, name]) => name ?? '');
}

/** The classes that a component names, each with its style sheet. */
function listUses(component: string): string[] {
  const text = read(component);
  const imports = text.matchAll(/import (\w+) from '(.+\.module\.css)'/g);
  // Finds only the form `styles.menu`. A class read as `styles['menu']` would be reported as
  // unused.
  return [...imports].flatMap(([, binding, path = '']) =>
    [...text.matchAll(new RegExp(`\\b${binding}\\.(\\w+)`, 'g'))].map(
      ([, name]) => `${join(dirname(component), path)}: ${name}`,
    ),
  );
}

it('has a style for every class that is used, and a use for every style', () => {
  const sheets = files.filter((file) => file.endsWith('.module.css'));
  const defined = new Set(
    sheets.flatMap((sheet) => listClasses(sheet).map((name) => `${sheet}: ${name}`)),
  );
  const used = new Set(files.filter((file) => file.endsWith('.tsx')).flatMap(listUses));
  // If the patterns matched nothing, both lists below would be empty and the test would pass.
  expect(defined.size).toBeGreaterThan(100);
  expect([...used].filter((name) => !defined.has(name))).toEqual([]);
  expect([...defined].filter((name) => !used.has(name))).toEqual([]);
});
