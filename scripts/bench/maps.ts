import type { Browser } from '@playwright/test';
import { newFinger } from '../../journeys/finger.ts';
import { type Figure, phone, slowdown } from './figures.ts';

const drags = 8;
const ends = [
  [190, 520],
  [150, 320],
] as const;

/**
 * What a long track and many markers cost the page's own thread while somebody drags the map. The map
 * itself is painted beside it: by the phone's graphics, which this machine may not have. So the browser
 * isn't slowed: the thread's time is counted as if it were, without all waiting for others.
 */
export async function measureMaps(browser: Browser, galleryURL: string): Promise<Figure[]> {
  const context = await browser.newContext({ ...phone, baseURL: galleryURL, deviceScaleFactor: 1 });
  const page = await context.newPage();
  await page.goto('/gallery?group=map&track=20000&markers=200');
  await page.locator('[aria-busy="false"]:has(canvas)').waitFor();
  const session = await context.newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const readTasks = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000 * slowdown;
  };

  const finger = await newFinger(page);
  const values: number[] = [];
  for (let drag = 0; drag < drags; drag += 1) {
    const [from, to] = drag % 2 ? ends : ends.toReversed();
    const frames = page.evaluate(countFramesUntilRest);
    const before = await readTasks();
    await finger.drag([...from], [...to], async () => {
      await page.evaluate(() => window.dispatchEvent(new Event('drag-is-over')));
      values.push(((await readTasks()) - before) / (await frames));
    });
  }
  await context.close();
  return [{ name: 'dragged map: page thread in a frame', unit: 'ms', values, aim: 33 }];
}

async function countFramesUntilRest(): Promise<number> {
  const rest = new AbortController();
  window.addEventListener('drag-is-over', () => rest.abort(), { once: true });
  let frames = 0;
  for (; !rest.signal.aborted; frames += 1) await new Promise(requestAnimationFrame);
  return frames;
}
