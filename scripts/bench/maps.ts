import type { Browser } from '@playwright/test';
import { newFinger } from '../../journeys/finger.ts';
import { type Figure, phone, slowdown } from './figures.ts';

const drags = 8;
const ends = [
  [190, 520],
  [150, 320],
] as const;

/**
 * Measures the main thread while a map with a long track and many markers is dragged. The GPU paints the map, and this
 * machine may have none. So the browser isn't throttled: only the CPU time of the main thread is counted, and then
 * multiplied.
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
