/**
 * What differs from one installation to the next: hosts, keys, ids. Each value can be set when the
 * app is built, as `VITE_...` in the environment or in a `.env` file.
 */
const env: Record<string, string | undefined> = import.meta.env;

interface EnvironmentSettings {
  /** Ends in "/api/". Empty: the server that the page came from. */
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
  /** Where people write to the makers of the app. */
  contactEmail: env.VITE_CONTACT_EMAIL ?? 'hello@peltra.example',
  /** Where the agreements are read. Empty: the server that the page came from. */
  webBaseUrl: env.VITE_WEB_BASE_URL ?? '',
  /**
   * Whose web pages may learn who is signed in. Empty: the server that the page came from. A host
   * of their own keeps them from reaching into the app.
   */
  trustedWebUrl: env.VITE_TRUSTED_WEB_URL ?? '',
  /** Where chats are kept. Ends in "/". Empty: the server that the page came from. */
  chatUrl: env.VITE_CHAT_URL ?? '',
  /** An account of the platform's own, which is never offered a sale. */
  saleFreeUserId: env.VITE_SALE_FREE_USER_ID ?? '',
  mapKeys: {
    android: env.VITE_MAP_KEY_ANDROID ?? '7b2e90d4a6c1f85e3d07b9a4e2c6f1d3',
    ios: env.VITE_MAP_KEY_IOS ?? 'd41c8e7f2a9b06e35f8c1d4a7e02b9c6',
  },
};

/** Every name but "debug" means the production environment. */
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
