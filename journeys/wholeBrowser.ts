import { findChromium } from '../scripts/chromium.ts';

/**
 * Launch options for journeys with a camera, a microphone or notifications: the light browser of the others has
 * none of them.
 */
export const wholeBrowser = {
  executablePath: findChromium(),
  channel: findChromium() ? undefined : 'chromium',
};
