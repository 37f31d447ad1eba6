/*
 * Starts a Vite server, so that the page can import the recorder's source, and lets the page
 * record a long workout. The processor time is multiplied by the slowdown, as the browser itself
 * isn't throttled.
 */
import type { Browser } from '@playwright/test';
import { createServer } from 'vite';
import { type Figure, phone, slowdown } from './figures.ts';

const warmUp = 2000;
/** A whole day. */
const points = 20_000;

/** Measures the time and the memory for each point of a long workout. */
export async function measureRecording(browser: Browser): Promise<Figure[]> {
  const server = await createServer({ logLevel: 'error', server: { port: 0 } });
  await server.listen();
  const context = await browser.newContext({
    ...phone,
    baseURL: server.resolvedUrls?.local[0] ?? '',
  });
  try {
    const page = await context.newPage();
    await page.goto('/gallery.html');
    const session = await context.newCDPSession(page);
    // As a string, the import is resolved by the page and not by Node. The page loads the module
    // once, so both calls extend one workout.
    const record = (count: number) =>
      page.evaluate<number>(
        `import('/scripts/bench/recordPoints.ts').then((page) => page.recordPoints(${count}))`,
      );
    const readHeap = async () => {
      await session.send('HeapProfiler.collectGarbage');
      return (await session.send('Runtime.getHeapUsage')).usedSize / 1e6;
    };
    // Creates the workout and warms up the code before the heap is first read.
    await record(warmUp);
    const before = await readHeap();
    // From milliseconds to microseconds on a slow phone: 0.1 ms becomes 400 µs.
    const cost = (await record(points)) * 1000 * slowdown;
    const growth = Math.max(0, (await readHeap()) - before);
    return [
      { name: 'workout: page thread for a point', unit: 'µs', values: [cost], aim: 2000 },
      { name: `memory kept by ${points} points`, unit: 'MB', values: [growth], aim: 3 },
    ];
  } finally {
    await context.close();
    await server.close();
  }
}
