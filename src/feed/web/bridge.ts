import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';

/** Gets the arguments of the page's call, and a port on which the page can be asked back. */
export type BridgeHandler = (args: readonly unknown[], port: MessagePort) => unknown;

/** Any page may close itself; whatever tells of the person or leaves the app is for the product's own. */
const handlersForAll = ['exit'];

/**
 * Answers the page in the frame. A call is a message `{ handler, args }` with a port, and
 * `{ result }` or `{ error }` goes back through it: to the document that asked, even if another one
 * has taken its place in the frame since. Returns the way to stop.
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

/** The session never travels in the clear, but for a backend on the same machine. */
function isTrustedOrigin(origin: string): boolean {
  const { trustedWebOrigin } = getService(AppShellService);
  const { protocol, hostname } = new URL(trustedWebOrigin);
  const isSafe = protocol === 'https:' || ['localhost', '127.0.0.1'].includes(hostname);
  return isSafe && origin === trustedWebOrigin;
}
