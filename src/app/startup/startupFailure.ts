/** What the launch screen in index.html offers when the start takes too long, at once. */
export function showStartupFailure(error: unknown): void {
  console.error(error);
  document.getElementById('launch-trouble')?.setAttribute('data-shown', '');
}
