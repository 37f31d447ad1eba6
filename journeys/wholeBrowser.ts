import { findChromium } from '../scripts/chromium.ts';

/**
 * Launch options for journeys that need a camera, a microphone or notifications, which the light browser doesn't have.
 */
export const wholeBrowser = {
  executablePath: findChromium(),
  channel: findChromium() ? undefined : 'chromium',
};
