import { awaitWithRetryPolicy } from '#/data/retry';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import type { ChatClient } from '#/platform/chat/chatClient';
import { kindOfChatCode } from '#/platform/chat/chatCodes';
import type { ChatResult } from '#/platform/chat/chatTypes';
import type { LoginImResponse } from '#/proto/gen/peltra/auth_pb';
import { getService } from '#/services/locator';
import type { ValueNotifier } from '#/services/notifier';
import { AppSession } from '#/services/session';
import { toGroupConversationId } from '../routes';
import { forgetChatPeople } from '../shared/chatRecordStore';
import { askAboutOtherDevice, showImLoginFailureAndLogout } from './loginDialogs';
import { fetchImLoginInfo, readCachedImLoginInfo } from './loginInfo';

const logoutTimeoutMs = 3000;

/** Shows unread messages outside of the chat pages: badge and notifications. */
export interface ChatSigns {
  totalUnreadCount: ValueNotifier<number>;
  isConnected: ValueNotifier<boolean>;
}

/** Keeps one user logged in to the chat service. */
export class ChatSession {
  private opening: Promise<ChatClient> | undefined;
  private tries: AbortController | undefined;
  private isAsking = false;
  private readonly leaving = new AbortController();

  constructor(
    private readonly client: ChatClient,
    private readonly box: KeyValueBox,
    private readonly signs: ChatSigns,
  ) {
    client.addListener({
      connectionChanged: (isConnected) => {
        signs.isConnected.setValue(isConnected);
        // The first request may have failed.
        if (isConnected) void this.showUnreadCount();
      },
      totalUnreadCountChanged: (count) => signs.totalUnreadCount.setValue(count),
      // After a long absence no event tells the count.
      listsOutdated: () => void this.showUnreadCount(),
      kickedOffline: () => void this.handleKickedOffline(),
      userSignatureExpired: () => void this.renewSignature(),
      memberExited: (groupId, { userId }) => {
        if (userId === client.userId) this.forgetGroup(groupId);
      },
      groupGone: (groupId) => this.forgetGroup(groupId),
    });
  }

  /** Aborts at the log-out. */
  get end(): AbortSignal {
    return this.leaving.signal;
  }

  /** Resolves when cached chats can be read. The log-in goes on in the background, with retries. */
  async openChat(): Promise<ChatClient> {
    this.end.throwIfAborted();
    if (!this.tries) void this.logIn();
    this.opening ??= this.openStore().catch((error) => {
      this.opening = undefined;
      throw error;
    });
    return this.opening;
  }

  /** Aborts running log-ins first, so that none of them logs the user in again. */
  async close(): Promise<void> {
    this.leaving.abort();
    this.tries?.abort();
    const limit = new Promise((resolve) => setTimeout(resolve, logoutTimeoutMs));
    await Promise.race([this.logOut(), limit]);
  }

  /** Also deletes the cache when no chat was opened since the start of the app. */
  private async logOut(): Promise<void> {
    try {
      const info = await readCachedImLoginInfo(this.box);
      if (!info) return;
      await forgetChatPeople(info.imUserId);
      await this.client.openStore(info.imUserId);
      await this.client.logOut();
    } finally {
      this.client.dispose();
    }
  }

  private async openStore(): Promise<ChatClient> {
    const { imUserId } = await this.takeLoginInfo();
    await this.client.openStore(imUserId);
    void this.showUnreadCount();
    return this.client;
  }

  private async showUnreadCount(): Promise<void> {
    const { data } = await this.client.getTotalUnreadCount();
    if (data !== undefined && !this.end.aborted) this.signs.totalUnreadCount.setValue(data);
  }

  private async takeLoginInfo(): Promise<LoginImResponse> {
    const info = (await readCachedImLoginInfo(this.box)) ?? (await fetchImLoginInfo(this.box));
    this.end.throwIfAborted();
    return info;
  }

  /** A newer log-in aborts the one before. */
  private async logIn({ isRenewal = false } = {}): Promise<void> {
    if (this.end.aborted) return;
    this.tries?.abort();
    this.tries = new AbortController();
    const { signal } = this.tries;
    let needsRenewal = isRenewal;

    const attempt = async () => {
      if (needsRenewal) await fetchImLoginInfo(this.box);
      needsRenewal = false;
      const client = await this.openChat();
      const { imUserId, userSig } = await this.takeLoginInfo();
      signal.throwIfAborted();
      return client.logIn(imUserId, userSig);
    };
    const answer = await awaitWithRetryPolicy(
      attempt,
      { strategy: 'exponential', intervalMs: 200 },
      signal,
    ).catch((error) => console.debug('chat log-in given up:', error));
    if (answer && !signal.aborted) await this.handleLoginAnswer(answer, isRenewal);
  }

  /** A deleted account loses its signature first. */
  private async renewSignature(): Promise<void> {
    await getService(AppSession).deactivation;
    await this.logIn({ isRenewal: true });
  }

  /** Without a network the client reconnects by itself, and tells when the service refuses then. */
  private async handleLoginAnswer(
    { code, description }: ChatResult,
    isRenewal: boolean,
  ): Promise<void> {
    const kind = kindOfChatCode(code);
    if (kind === 'thrownOut') await this.handleKickedOffline();
    // Renew a refused signature once only.
    else if (kind === 'signatureRefused' && !isRenewal) await this.logIn({ isRenewal: true });
    else if (kind === 'signatureRefused' || kind === 'accountRefused') {
      await showImLoginFailureAndLogout(code, description);
    }
  }

  /** Called by the connection and by the answer to a log-in. Asks the user once. */
  private async handleKickedOffline(): Promise<void> {
    if (this.isAsking || this.end.aborted) return;
    this.isAsking = true;
    this.tries?.abort();
    const staysHere = await askAboutOtherDevice().finally(() => {
      this.isAsking = false;
    });
    if (staysHere) await this.logIn({ isRenewal: true });
  }

  private forgetGroup(groupId: string): void {
    void this.client.deleteConversation(toGroupConversationId(groupId));
  }
}
