import { serviceKey } from './locator';

export interface AppShellService {
  /** Opens an http(s) URL that the app or its backend has chosen in the in-app browser. Needs no session. */
  openWebPage(title: string, url: string): Promise<void>;
  openUserAgreementPage(): Promise<void>;
  openPrivacyPolicyPage(): Promise<void>;
  /** Whether the URL is on one of the product's own servers. */
  isOwnWebPage(url: string): boolean;
  /** The URL of a public file of the product. */
  addressOf(path: string): string;
  /** Only web pages from this origin learn who is logged in. */
  readonly trustedWebOrigin: string;
  /** The chat service, different for each environment. */
  readonly chatHost: { appId: number; url: string };
  /** The URL of the broker for live events. */
  readonly liveUrl: string;
  readonly buildNumber: string;
  /** The address for feedback. */
  readonly contactEmail: string;
  /** The id of the platform's own account, which gets no offers. May be empty. */
  readonly saleFreeUserId: string;
}

export const AppShellService = serviceKey<AppShellService>('AppShellService');
