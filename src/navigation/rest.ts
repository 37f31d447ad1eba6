let moving = 0;
const waiting: (() => void)[] = [];

/** Returns a function to call when the motion has ended. */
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
 * Resolves when no page is moving. Wait for this before you change a page's content, so that the transition stays
 * smooth.
 */
export async function waitForRest(): Promise<void> {
  if (moving > 0) await new Promise<void>((resolve) => waiting.push(resolve));
}
