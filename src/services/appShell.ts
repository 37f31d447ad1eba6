import { serviceKey } from './locator';

export interface AppShellService {
  /** Opens an http(s) address in the in-app web page; reachable without a session. */
  openWebPage(title: string, url: string): Promise<void>;
}

export const AppShellService = serviceKey<AppShellService>('AppShellService');
