/** The launch screen is part of index.html, so that it shows before any script runs. */
const launchScreenId = 'launch-screen';

/** Removes the launch screen once a page is rendered. Later calls do nothing. */
export function releaseFirstFrame(): void {
  const launchScreen = document.getElementById(launchScreenId);
  if (!launchScreen) return;
  launchScreen.remove();
  // `npm run bench` reads this mark to measure the start.
  requestAnimationFrame((now) => performance.mark('first-page', { startTime: now }));
}
