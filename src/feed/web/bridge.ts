import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';

/** Gets the arguments of the call, and a port for questions to the page. */
export type BridgeHandler = (args: readonly unknown[], port: MessagePort) => unknown;

/**
 * Every page may call these. The others reveal data of the user or leave the app, so only the product's own pages may
 * call them.
 */
const handlersForAll = ['exit'];

/**
 * Handles calls from the page in the frame. A call is a message `{ handler, args }` with a port. The answer `{ result
 * }` or `{ error }` goes through that port, so only the calling document gets it. Returns the function that removes the
 * listener.
 */
export function registerBridgeHandlers(
  frame: HTMLIFrameElement,
  handlers: Readonly<Record<string, BridgeHandler>>,
): () => void {
  async function receive({ source, origin, data, ports }: MessageEvent): Promise<void> {
    const [port] = ports;
    if (!port || source !== frame.contentWindow) return;
    const { handler: name, args } = Object(data) as Record<string, unknown>;
    if (typeof name !== 'string' || !Object.hasOwn(handlers, name)) {
      port.postMessage({ error: 'Unknown Handler' });
      return;
    }
    if (!handlersForAll.includes(name) && !isTrustedOrigin(origin)) {
      port.postMessage({ error: 'Invalid Domain' });
      return;
    }
    const result = await handlers[name]?.(Array.isArray(args) ? args : [], port);
    port.postMessage({ result });
  }

  window.addEventListener('message', receive);
  return () => window.removeEventListener('message', receive);
}

/** The session token is only sent to https pages, or to a backend on the same machine. */
function isTrustedOrigin(origin: string): boolean {
  const { trustedWebOrigin } = getService(AppShellService);
  const { protocol, hostname } = new URL(trustedWebOrigin);
  const isSafe = protocol === 'https:' || ['localhost', '127.0.0.1'].includes(hostname);
  return isSafe && origin === trustedWebOrigin;
}
