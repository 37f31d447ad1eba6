/*
 * Sends raw touch events through a DevTools session, so that a journey can press, drag or lift a
 * finger at exact points.
 */
import type { Page } from '@playwright/test';

type Point = [x: number, y: number];

const steps = 12;

/** A finger on the screen. Each step lasts a frame, since gestures are handled once in a frame. */
export async function newFinger(page: Page) {
  const session = await page.context().newCDPSession(page);
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map(([x, y]) => ({ x, y })),
    });
  return {
    press: (point: Point) => send('touchStart', point),
    lift: () => send('touchEnd'),
    // Presses, moves and lifts in one call, whereas press leaves the finger down until lift.
    async drag([x, y]: Point, [toX, toY]: Point, beforeLetGo?: () => Promise<unknown>) {
      await send('touchStart', [x, y]);
      for (let step = 1; step <= steps; step++) {
        const part = step / steps;
        // From x 0 to 120 the finger goes to 10, 20 and so on, and ends at 120.
        await send('touchMove', [x + (toX - x) * part, y + (toY - y) * part]);
        await page.evaluate(() => new Promise(requestAnimationFrame));
      }
      await beforeLetGo?.();
      await send('touchEnd');
    },
  };
}
