/** Shows the help on the launch screen of index.html at once. Otherwise it appears after ten seconds. */
export function showStartupFailure(error: unknown): void {
  console.error(error);
  document.getElementById('launch-trouble')?.setAttribute('data-shown', '');
}
