import type { Browser } from '@playwright/test';

export interface TraceEvent {
  name: string;
  /** "b" where something begins that ends as an event of its own. */
  ph: string;
  pid: number;
  tid: number;
  /** When it began, and how long it took: in microseconds, without waiting for others in `tdur`. */
  ts: number;
  dur?: number;
  tdur?: number;
}

/** What the browser's threads do meanwhile. Asked of the browser: a page that measures itself has more to do. */
export async function recordTrace(
  browser: Browser,
  act: () => Promise<unknown>,
): Promise<TraceEvent[]> {
  const session = await browser.newBrowserCDPSession();
  const events: TraceEvent[] = [];
  session.on('Tracing.dataCollected', ({ value }) => {
    for (const event of value) events.push(event as unknown as TraceEvent);
  });
  const isComplete = new Promise((resolve) => session.once('Tracing.tracingComplete', resolve));
  await session.send('Tracing.start', {
    transferMode: 'ReportEvents',
    traceConfig: { includedCategories: ['devtools.timeline'], excludedCategories: ['*'] },
  });
  await act();
  await session.send('Tracing.end');
  await isComplete;
  await session.detach();
  return events;
}
