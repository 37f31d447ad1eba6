import { serviceKey } from './locator';

export interface AppShellService {
  /**
   * Opens an http(s) address that the app or its backend has chosen in the in-app web page;
   * reachable without a session.
   */
  openWebPage(title: string, url: string): Promise<void>;
  openUserAgreementPage(): Promise<void>;
  openPrivacyPolicyPage(): Promise<void>;
  /** Whether the address is on one of the product's own servers. */
  isOwnWebPage(url: string): boolean;
  /** The address of a file that the product keeps for everybody. */
  addressOf(path: string): string;
  /** The origin whose web pages may learn who is signed in. */
  readonly trustedWebOrigin: string;
  /** Where chats are kept, and for which app: each environment has its own. */
  readonly chatHost: { appId: number; url: string };
  /** The broker that tells phones what happens around them. */
  readonly liveUrl: string;
  readonly buildNumber: string;
  /** Where people write to the makers of the app. */
  readonly contactEmail: string;
  /** An account of the platform's own, which is never offered a sale. May be empty. */
  readonly saleFreeUserId: string;
}

export const AppShellService = serviceKey<AppShellService>('AppShellService');
