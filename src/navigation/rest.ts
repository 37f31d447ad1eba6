let moving = 0;
const waiting: (() => void)[] = [];

/** Returns the way to tell that the motion is over. */
export function beginMotion(): () => void {
  moving += 1;
  let hasEnded = false;
  return () => {
    if (hasEnded) return;
    hasEnded = true;
    moving -= 1;
    if (moving > 0) return;
    for (const goOn of waiting.splice(0)) goOn();
  };
}

/**
 * Settles when no page is on its way. What would change a page while it slides waits for this, so
 * that the motion stays smooth and nothing jumps in it.
 */
export async function waitForRest(): Promise<void> {
  if (moving > 0) await new Promise<void>((resolve) => waiting.push(resolve));
}
