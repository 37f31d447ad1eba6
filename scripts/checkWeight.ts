import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';

/**
 * Max size in kB, compressed. The start waits for all of its scripts, so code that isn't needed at once belongs to a
 * page.
 */
const maxWeights = { start: 80, 'home tab': 150 };

/** The page lists the scripts of each start, and those that signed-in people need, too. */
const page = readFileSync('dist/index.html', 'utf8');
const start = findScripts(/(?:modulepreload".*? href|<script type="module".*? src)="([^"]+)"/g);
const [, home = '[]'] = /\((\["\/assets\/[^\]]+\])\)<\/script>/.exec(page) ?? [];
const homeScripts = (JSON.parse(home) as string[]).filter((name) => name.endsWith('.js'));

check('start', start);
check('home tab', homeScripts.length > 0 ? [...start, ...homeScripts] : []);

function findScripts(pattern: RegExp): string[] {
  return [...page.matchAll(pattern)].flatMap(([, name]) => name ?? []);
}

function check(part: keyof typeof maxWeights, scripts: readonly string[]): void {
  const sizes = scripts.map((name) => gzipSync(readFileSync(`dist${name}`)).length);
  const weight = sizes.reduce((sum, size) => sum + size, 0) / 1000;
  const max = maxWeights[part];
  console.log(`The ${part} weighs ${weight.toFixed(1)} kB of script, and may weigh ${max}.`);
  if (scripts.length === 0 || weight > max) process.exitCode = 1;
}
