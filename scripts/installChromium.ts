import { execFileSync } from 'node:child_process';
import { findChromium } from './chromium.ts';

function run(command: string, ...args: string[]): void {
  execFileSync(command, args, { stdio: ['ignore', 'inherit', 'inherit'] });
}

/** Root installs the package of the distribution, other users Playwright's copy. */
if (!findChromium()) {
  if (process.getuid?.() === 0) {
    run('apt-get', 'update', '-q');
    run('apt-get', 'install', '-y', '-q', 'chromium', 'chromium-headless-shell', 'fonts-noto-cjk');
  } else {
    run('npx', 'playwright', 'install', 'chromium');
  }
}
