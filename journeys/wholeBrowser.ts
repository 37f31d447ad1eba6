import { findChromium } from '../scripts/chromium.ts';
import { cameraClip } from './prepare.ts';

/**
 * Launch options for journeys that need a camera, a microphone or notifications, which the light browser doesn't have.
 * Use them unchanged: each other set of options starts all workers anew.
 */
export const wholeBrowser = {
  executablePath: findChromium(),
  channel: findChromium() ? undefined : 'chromium',
  args: ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${cameraClip}`],
};
