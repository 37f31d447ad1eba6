import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const headlessNames = ['chromium-headless-shell', 'chrome-headless-shell'];

/** The browser in the setting PELTRA_CHROMIUM, otherwise the first one on PATH. */
export const findChromium = (): string | undefined =>
  process.env.PELTRA_CHROMIUM || findOnPath(names);

/**
 * The headless build of the browser. It needs a third less processor time, but has no camera, microphone or
 * notifications.
 */
export const findHeadlessChromium = (): string | undefined =>
  process.env.PELTRA_CHROMIUM || findOnPath(headlessNames) || findChromium();

function findOnPath(wanted: readonly string[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders.flatMap((folder) => wanted.map((name) => join(folder, name))).find(isExecutable);
}

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
