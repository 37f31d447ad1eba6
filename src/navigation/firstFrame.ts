/** The launch screen stands in index.html, so that it is there before any script. */
const launchScreenId = 'launch-screen';

/** Takes the launch screen away once there is a page to see. Later calls do nothing. */
export function releaseFirstFrame(): void {
  const launchScreen = document.getElementById(launchScreenId);
  if (!launchScreen) return;
  launchScreen.remove();
  // For whoever measures how long the start takes.
  requestAnimationFrame((now) => performance.mark('first-page', { startTime: now }));
}
