import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';

/** In kB, as they travel. Every start waits for them: what it can do without belongs to a page. */
const heaviest = 80;

/** The page names the scripts of every start, and what they import. */
const page = readFileSync('dist/index.html', 'utf8');
const scripts = [
  ...page.matchAll(/(?:modulepreload".*? href|<script type="module".*? src)="([^"]+)"/g),
];
const weight =
  scripts.reduce((sum, [, name]) => sum + gzipSync(readFileSync(`dist${name}`)).length, 0) / 1000;

console.log(`The start weighs ${weight.toFixed(1)} kB of script, and may weigh ${heaviest}.`);
if (scripts.length === 0 || weight > heaviest) process.exitCode = 1;
