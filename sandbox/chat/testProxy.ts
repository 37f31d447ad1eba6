import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/**
 * A proxy to the server for tests. They can cut its connections, or silence them: then these stay open but transfer
 * nothing.
 */
export async function openTestProxy(serverUrl: string) {
  const sockets = new Set<Socket>();
  let isSilent = false;
  const server = createServer((phone) => {
    const service = connect(Number(new URL(serverUrl).port), '127.0.0.1');
    for (const [from, to] of [
      [phone, service],
      [service, phone],
    ] as const) {
      sockets.add(from);
      from.on('data', (data) => isSilent || to.write(data));
      from.on('error', () => {});
      from.on('close', () => {
        sockets.delete(from);
        to.destroy();
      });
    }
  });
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
