import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

const sandboxPort = process.env.SANDBOX_PORT ?? '8787';

export default defineConfig({
  plugins: [react()],
  resolve: { alias: { '#': fileURLToPath(new URL('./src', import.meta.url)) } },
  server: {
    proxy: Object.fromEntries(
      ['/api', '/objects', '/agreements'].map((path) => [path, `http://localhost:${sandboxPort}`]),
    ),
  },
  build: { target: 'chrome111', assetsInlineLimit: 2048 },
  test: { include: ['src/**/*.test.{ts,tsx}', 'sandbox/**/*.test.ts'] },
});
