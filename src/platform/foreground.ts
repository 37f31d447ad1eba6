/** Resolves when the app is visible, at once if it is. */
export async function waitForForeground(): Promise<void> {
  if (document.visibilityState === 'visible') return;
  await new Promise((resolve) =>
    document.addEventListener('visibilitychange', resolve, { once: true }),
  );
}
