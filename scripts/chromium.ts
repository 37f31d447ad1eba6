import { execFileSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** The browser of the setting PELTRA_CHROMIUM, else the first one on PATH. */
export function findChromium(): string | undefined {
  if (process.env.PELTRA_CHROMIUM) return process.env.PELTRA_CHROMIUM;
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders.flatMap((folder) => names.map((name) => join(folder, name))).find(isExecutable);
}

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** Root takes the distribution's package; anybody else gets Playwright's own copy. */
function installChromium(): void {
  const run = (command: string, ...args: string[]) =>
    execFileSync(command, args, { stdio: ['ignore', 'inherit', 'inherit'] });
  if (process.getuid?.() === 0) {
    run('apt-get', 'update', '-q');
    run('apt-get', 'install', '-y', '-q', 'chromium', 'fonts-noto-cjk');
  } else {
    run('npx', 'playwright', 'install', 'chromium');
  }
}

if (import.meta.main ?? process.argv[1]?.endsWith('chromium.ts')) {
  if (!findChromium()) installChromium();
}
