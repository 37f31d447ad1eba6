/**
 * Keeps the screen on until the returned function is called. Browsers release the lock when the page is hidden, so it
 * is requested again when the page is visible. Phones in power-saving mode may refuse.
 */
export function keepScreenOn(): () => void {
  const end = new AbortController();
  let lock: WakeLockSentinel | undefined;

  async function take(): Promise<void> {
    if (document.visibilityState !== 'visible') return;
    try {
      const taken = await navigator.wakeLock.request('screen');
      if (end.signal.aborted || (lock && !lock.released)) await taken.release();
      else lock = taken;
    } catch (error) {
      console.debug('the screen may go dark:', error);
    }
  }

  document.addEventListener('visibilitychange', take, { signal: end.signal });
  void take();
  return () => {
    end.abort();
    void lock?.release();
  };
}
