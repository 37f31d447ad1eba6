/**
 * Hosts, keys and ids of an installation. Set each value as `VITE_...` in the environment or in a `.env` file when the
 * app is built.
 */
const env: Record<string, string | undefined> = import.meta.env;

interface EnvironmentSettings {
  /** Ends with "/api/". If empty, the server of the page is used. */
  apiBaseUrl: string;
  chatAppId: number;
}

const release: EnvironmentSettings = {
  apiBaseUrl: env.VITE_API_BASE_URL ?? '',
  chatAppId: Number(env.VITE_CHAT_APP_ID ?? 2605719358),
};

const debug: EnvironmentSettings = {
  apiBaseUrl: env.VITE_DEBUG_API_BASE_URL ?? '',
  chatAppId: Number(env.VITE_DEBUG_CHAT_APP_ID ?? 3917562084),
};

export const settings = {
  buildNumber: env.VITE_BUILD_NUMBER ?? '1',
  /** The address for feedback. */
  contactEmail: env.VITE_CONTACT_EMAIL ?? 'hello@peltra.example',
  /** The server of the agreements. If empty, the server of the page is used. */
  webBaseUrl: env.VITE_WEB_BASE_URL ?? '',
  /**
   * The server whose web pages learn who is logged in. If empty, the server of the page is used. On a separate host,
   * these pages can't access the app's data.
   */
  trustedWebUrl: env.VITE_TRUSTED_WEB_URL ?? '',
  /** The chat service. Ends with "/". If empty, the server of the page is used. */
  chatUrl: env.VITE_CHAT_URL ?? '',
  /** The id of the platform's own account, which gets no offers. May be empty. */
  saleFreeUserId: env.VITE_SALE_FREE_USER_ID ?? '',
  mapKeys: {
    android: env.VITE_MAP_KEY_ANDROID ?? '7b2e90d4a6c1f85e3d07b9a4e2c6f1d3',
    ios: env.VITE_MAP_KEY_IOS ?? 'd41c8e7f2a9b06e35f8c1d4a7e02b9c6',
  },
};

/** All names except "debug" select the production environment. */
function settingsOf(envName: string): EnvironmentSettings {
  return envName === 'debug' ? debug : release;
}

export function selectChatHost(envName: string): { appId: number; url: string } {
  return {
    appId: settingsOf(envName).chatAppId,
    url: settings.chatUrl || `${location.origin}/im/`,
  };
}

export function selectApiBaseUrl(envName: string): string {
  return settingsOf(envName).apiBaseUrl || `${location.origin}/api/`;
}

export function selectLiveUrl(envName: string): string {
  return new URL('/mqtt/zadad', selectApiBaseUrl(envName)).href.replace(/^http/, 'ws');
}
