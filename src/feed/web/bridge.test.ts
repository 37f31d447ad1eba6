/*
 * Tests which pages may call the bridge and how it reads loosely typed requests. The first table
 * sends made-up messages through a stubbed `window` and reads the answers from a fake port. The
 * other two call the parsers directly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppShellService } from '#/services/appShell';
import { clearServices, registerService } from '#/services/locator';
import { registerBridgeHandlers } from './bridge';
import { parseScreenshotOptions, parseSharedScene } from './screenshot';

// The bridge only adds and removes listeners on `window`, so a bare `EventTarget` will do. A new
// one for each test keeps listeners from leaking into the next.
beforeEach(() => vi.stubGlobal('window', new EventTarget()));
afterEach(() => {
  vi.unstubAllGlobals();
  clearServices();
});

const refused = { error: 'Invalid Domain' };

// The columns are a description, the configured origin, the origin of the message and the answer.
// The whole origin must match, so another scheme, port or subdomain is refused. Plain http passes
// only for a backend on the same machine.
test.each([
  ['the own host', 'https://m.peltra.example', 'https://m.peltra.example', { result: 'token' }],
  ['a sandbox', 'http://localhost:8787', 'http://localhost:8787', { result: 'token' }],
  ['a subdomain', 'https://m.peltra.example', 'https://a.m.peltra.example', refused],
  ['another port', 'https://m.peltra.example', 'https://m.peltra.example:8443', refused],
  ['the own host in the clear', 'https://m.peltra.example', 'http://m.peltra.example', refused],
  ['a host without https', 'http://m.peltra.example', 'http://m.peltra.example', refused],
  ['a page without an origin', 'https://m.peltra.example', 'null', refused],
])('a page of %s asks for the session', async (_, trustedWebOrigin, origin, answer) => {
  registerService(AppShellService, { trustedWebOrigin } as AppShellService);
  // Only the identity of this object counts: the bridge compares it with the `source` of a
  // message.
  const contentWindow = {};
  const exit = vi.fn();
  const stop = registerBridgeHandlers({ contentWindow } as HTMLIFrameElement, {
    getSession: () => 'token',
    exit,
  });
  async function ask(handler: string, source: object) {
    const port = { postMessage: vi.fn() };
    const message = { source, origin, data: { handler }, ports: [port] };
    window.dispatchEvent(Object.assign(new Event('message'), message));
    // The bridge awaits even a plain result, so it answers one microtask after the event.
    await Promise.resolve();
    return port.postMessage.mock.lastCall?.[0];
  }

  expect(await ask('getSession', contentWindow)).toEqual(answer);
  // A message from another window gets no answer at all, not even an error.
  expect(await ask('getSession', {})).toBeUndefined();
  // `exit` is open to every page, so it must also run in the rows that refuse the session.
  await ask('exit', contentWindow);
  expect(exit).toHaveBeenCalledOnce();
  stop();
  expect(await ask('getSession', contentWindow)).toBeUndefined();
});

const whole = { quality: 80, afterScreenUpdates: true, snapshotWidth: 400 };

// 55.9 is cut to 55, '10' is read as 10, and 'wide' falls back to 400. Only the exact text 'false'
// turns `afterScreenUpdates` off, so 'False' leaves it on. Missing parts of `rect` become 0.
test.each([
  [undefined, undefined],
  [{}, undefined],
  [{ takeScreenshot: 'all' }, undefined],
  [{ takeScreenshot: {} }, whole],
  [{ takeScreenshot: { quality: 55.9, afterScreenUpdates: 'False' } }, { ...whole, quality: 55 }],
  [
    { takeScreenshot: { afterScreenUpdates: 'false', snapshotWidth: 'wide' } },
    { ...whole, afterScreenUpdates: false },
  ],
  [
    { takeScreenshot: { rect: { x: '10', width: 100 } } },
    { ...whole, rect: { x: 10, y: 0, width: 100, height: 0 } },
  ],
])('%j asks for a screenshot', (request, options) => {
  expect(parseScreenshotOptions(request)).toEqual(options);
});

test.each([
  ['timeline', 'timeline'],
  ['TIMELINE', 'chat'],
  ['session', 'chat'],
  [undefined, 'chat'],
])('the scene %s is the %s of WeChat', (sharedScene, scene) => {
  expect(parseSharedScene({ sharedScene })).toBe(scene);
});
