import type { Browser } from '@playwright/test';

export interface TraceEvent {
  name: string;
  /** "b" for the start of an asynchronous event. */
  ph: string;
  pid: number;
  tid: number;
  /** The start and the duration in microseconds. `tdur` is CPU time only. */
  ts: number;
  dur?: number;
  tdur?: number;
}

/**
 * Records a trace of all threads of the browser while `act` runs. Measuring inside of the page would add work to it.
 */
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
