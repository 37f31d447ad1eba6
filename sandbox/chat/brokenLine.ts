/*
 * Passes bytes between a phone and a local server, with one connection to the server for each
 * accepted one. Both directions share the silence flag and the set of sockets.
 */
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** A line to a server that tests can cut, or fill with silence: then it looks open and carries nothing. */
export async function layBrokenLine(serverUrl: string) {
  const sockets = new Set<Socket>();
  let isSilent = false;
  const server = createServer((phone) => {
    const service = connect(Number(new URL(serverUrl).port), '127.0.0.1');
    for (const [from, to] of [
      [phone, service],
      [service, phone],
    ] as const) {
      sockets.add(from);
      // Data that arrives during silence is dropped, not delivered later.
      from.on('data', (data) => isSilent || to.write(data));
      // Without a listener, a socket error would end the process.
      from.on('error', () => {});
      from.on('close', () => {
        sockets.delete(from);
        to.destroy();
      });
    }
  });
  // Port 0 lets the system pick a free port, which is known only after listening.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const cut = () => {
    for (const socket of sockets) socket.destroy();
  };
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    cut,
    setSilent(silent: boolean) {
      isSilent = silent;
    },
    close() {
      cut();
      server.close();
    },
  };
}
