import { useRef, useState } from 'react';
import { extendTap } from '#/navigation/strayTaps';

/** Runs an action once at a time. Ignores taps while it runs. */
export function useBusyAction(action?: () => unknown): [run: () => Promise<void>, isBusy: boolean] {
  const [isBusy, setIsBusy] = useState(false);
  // State changes only with the next render; the ref already stops a second tap before that.
  const isRunning = useRef(false);

  async function run() {
    if (isRunning.current) return;
    const result = action?.();
    // Without a promise there is nothing to wait for, so the button never becomes busy.
    if (!(result instanceof Promise)) return;
    const endTap = extendTap();
    isRunning.current = true;
    setIsBusy(true);
    try {
      await result;
    } finally {
      endTap();
      isRunning.current = false;
      setIsBusy(false);
    }
  }

  return [run, isBusy];
}
