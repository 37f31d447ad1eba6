import { createHash } from 'node:crypto';
import type { Plugin } from 'vite';

/** Settings with the URLs of the app's servers. */
const serverSettings = [
  'VITE_API_BASE_URL',
  'VITE_DEBUG_API_BASE_URL',
  'VITE_WEB_BASE_URL',
  'VITE_TRUSTED_WEB_URL',
  'VITE_WECHAT_URL',
  'VITE_MAP_URL',
  'VITE_CHAT_URL',
  // Servers for pictures, videos and uploads, separated by spaces.
  'VITE_MEDIA_URLS',
];

/** Servers with policies of insurers. The app reads only these files from them. */
const insurerSetting = 'VITE_INSURER_URLS';

/** Adds a content security policy to each built page. */
export function contentPolicy(): Plugin {
  let servers: string[] = [];
  let insurers: string[] = [];
  return {
    name: 'content-policy',
    apply: 'build',
    enforce: 'post',
    configResolved({ env }) {
      const listOrigins = (name: string) =>
        (String(env[name] ?? '').match(/\S+/g) ?? []).map((url) => new URL(url).origin);
      servers = [...new Set(serverSettings.flatMap(listOrigins))];
      insurers = listOrigins(insurerSetting);
    },
    generateBundle(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'asset' || !file.fileName.endsWith('.html')) continue;
        const page = String(file.source);
        const policy = `<meta http-equiv="Content-Security-Policy" content="${describePolicy(page, servers, insurers)}" />`;
        // The policy only applies to elements after it.
        file.source = page.replace(/<meta charset[^>]*>/, (charset) => `${charset}\n    ${policy}`);
      }
    },
  };
}

function describePolicy(
  page: string,
  servers: readonly string[],
  insurers: readonly string[],
): string {
  const own = ["'self'", ...servers];
  const liveLinks = servers.map((server) => server.replace(/^http/, 'ws'));
  const policy = {
    'default-src': ["'self'"],
    // `wasm` is for the index of the picture cache, whose worker may get this policy as a header.
    'script-src': ["'self'", "'wasm-unsafe-eval'", ...hashInlineParts(page, 'script')],
    'style-src': ["'self'", ...hashInlineParts(page, 'style')],
    'img-src': [...own, 'data:', 'blob:'],
    'media-src': [...own, 'blob:'],
    'connect-src': [...own, ...liveLinks, ...insurers, 'data:', 'blob:'],
    // Links open pages of any host. Each frame restricts its page.
    'frame-src': [...own, 'https:'],
    'object-src': ["'none'"],
    'base-uri': ["'none'"],
    'form-action': ["'self'"],
  };
  return Object.entries(policy)
    .map(([name, sources]) => `${name} ${sources.join(' ')}`)
    .join('; ');
}

function hashInlineParts(page: string, tag: 'script' | 'style'): string[] {
  const parts = page.matchAll(new RegExp(`<${tag}\\b[^>]*>([^]*?)</${tag}>`, 'g'));
  return [...parts]
    .map(([, content = '']) => content)
    .filter((content) => content.trim())
    .map((content) => `'sha256-${createHash('sha256').update(content).digest('base64')}'`);
}
