import { createServer } from 'vite';
import { startSandbox } from '../sandbox/server.ts';

/** Starts the app with hot reload, and a sandbox for its calls. */
const sandbox = await startSandbox({
  port: Number(process.env.SANDBOX_PORT ?? 8787),
  isLively: true,
});
const vite = await createServer();
await vite.listen();
vite.printUrls();
console.log(`  sandbox: ${sandbox.url} (any 11-digit number logs in with the code 1234)`);
