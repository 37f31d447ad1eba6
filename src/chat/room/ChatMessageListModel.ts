import { describeRpcError } from '#/data/viewState';
import type { ChatClient, ChatListener } from '#/platform/chat/chatClient';
import type { ChatMessage, ChatResult, OutgoingContent } from '#/platform/chat/chatTypes';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { showTextToast } from '#/widgets/toast/toasts';
import {
  CursorPagedViewModel,
  type FetchedPage,
  type PagedItems,
} from '#/widgets/viewModel/CursorPagedViewModel';
import { unwrapChatResult } from '../shared/chatAnswers';
import { placeMessage } from './placeMessage';

/** After a long absence the list is loaded again, at most this many pages. */
const maxPagesToReload = 10;

/** The cursor of a list that has only new messages, since the service hasn't answered yet. */
const unknownPast = 'unknown';

/** The messages of one conversation, newest first. */
export class ChatMessageListModel extends CursorPagedViewModel<ChatMessage> {
  /** Grows with each message from here. The list then scrolls to its end. */
  sentCount = 0;
  /** The user's id in the chat service. */
  ownId = '';
  private client: ChatClient | undefined;
  /** Messages from events during a load, whose answer may be older. */
  private meanwhile: ChatMessage[] = [];
  private isInFront = false;

  constructor(
    readonly conversationId: string,
    /** Sent as soon as the conversation is open. */
    private readonly firstMessages: OutgoingContent[] = [],
  ) {
    super();
  }

  override onStart(): void {
    super.onStart();
    void this.sendFirstMessages();
  }

  /** While the chat is in front, new messages count as read. */
  setInFront(isInFront: boolean): void {
    this.isInFront = isInFront;
    void this.markRead();
  }

  /** Resolves with true once the messages are in the list. */
  readonly send = async (...contents: OutgoingContent[]): Promise<boolean> => {
    try {
      const client = await this.openClient();
      const messages = unwrapChatResult(await client.sendMessages(this.conversationId, contents));
      if (messages) this.take(messages);
      this.sentCount++;
      return true;
    } catch (error) {
      console.warn('a message was not taken:', error);
      showTextToast(describeRpcError(error) || '发送失败');
      return false;
    }
  };

  /** Sends a refused message again, as the last one. */
  async resend({ id }: ChatMessage): Promise<void> {
    const { data } = await (await this.openClient()).resendMessage(id);
    if (data) this.take([data]);
  }

  override setViewStateSuccess(page: PagedItems<ChatMessage>): void {
    const items = dropRepeated(page.items);
    super.setViewStateSuccess(placeMessages({ ...page, items }, this.meanwhile));
  }

  protected async fetchPage(cursor: string): Promise<FetchedPage<ChatMessage>> {
    const client = await this.openClient();
    const isPastUnknown = cursor === unknownPast;
    const page = unwrapChatResult(
      await client.listMessages(this.conversationId, isPastUnknown ? '' : cursor, isPastUnknown),
    );
    const { messages = [], hasMore = false } = page ?? {};
    const oldest = messages.findLast(({ status }) => status === 'delivered');
    return { items: messages, nextCursor: hasMore ? (oldest?.msgID ?? unknownPast) : '' };
  }

  /** Loads as many pages as are shown already, so that the reader keeps the scroll position. */
  protected override async load(): Promise<PagedItems<ChatMessage>> {
    const newest = await super.load();
    // A new phone learns only here which message is the newest, and marks the chat as read up to it.
    void this.markRead();
    const shown = this.viewState.data;
    if (!shown?.items.length || shown.nextCursor === unknownPast) return newest;
    const items = [...newest.items];
    let { nextCursor } = newest;
    for (let pages = 1; nextCursor && pages <= maxPagesToReload; pages++) {
      const place = shown.items.findIndex(({ msgID }) => msgID === nextCursor);
      if (place >= 0) {
        items.push(...shown.items.slice(place + 1));
        return { ...newest, items, nextCursor: shown.nextCursor };
      }
      const page = await this.fetchPage(nextCursor);
      items.push(...page.items);
      nextCursor = page.nextCursor;
    }
    return nextCursor ? newest : { ...newest, items, nextCursor };
  }

  private async openClient(): Promise<ChatClient> {
    const client = await getService(ImService).openChat();
    if (client !== this.client) {
      this.client = client;
      this.ownId = client.userId;
      this.track(client.addListener(this.listener));
    }
    return client;
  }

  private readonly listener: ChatListener = {
    connectionChanged: (isConnected) => {
      if (!isConnected) return;
      const { state, data } = this.viewState;
      if (state === 'failed') void this.reloadViewState();
      if (data?.nextCursor === unknownPast) void this.refreshQuietly();
    },
    messagesReceived: (messages) => {
      if (this.take(messages)) void this.markRead();
    },
    messageChanged: (message, refusal) => {
      if (this.take([message]) && refusal) showTextToast(describeRefusal(refusal));
    },
    listsOutdated: () => void this.refresh(),
  };

  /** Returns true when one of them belongs to this conversation. */
  private take(messages: readonly ChatMessage[]): boolean {
    const own = messages.filter(({ conversationId }) => conversationId === this.conversationId);
    this.meanwhile = this.isBusy ? [...this.meanwhile, ...own] : [];
    if (own.length === 0) return false;
    const shown = this.viewState.data ?? {
      items: [],
      nextCursor: unknownPast,
      loadFailed: false,
      loadingMore: this.isBusy,
    };
    super.setViewStateSuccess(placeMessages(shown, own));
    return true;
  }

  private async sendFirstMessages(): Promise<void> {
    // `splice` empties the list: the messages must not be sent again when the page opens again.
    for (const content of this.firstMessages.splice(0)) await this.send(content);
  }

  private async markRead(): Promise<void> {
    if (!this.isInFront || this.isDisposed) return;
    try {
      await (await this.openClient()).markConversationRead(this.conversationId);
    } catch (error) {
      console.debug('a chat stays unread:', error);
    }
  }
}

/** New messages are shown before the first page, which may have them, too. Keeps the copies of the page, in its order. */
function dropRepeated(messages: ChatMessage[]): ChatMessage[] {
  const lastPlaces = new Map(messages.map(({ id }, place) => [id, place]));
  if (lastPlaces.size === messages.length) return messages;
  return messages.filter(({ id }, place) => lastPlaces.get(id) === place);
}

/** Late events may bring messages of pages that aren't loaded yet. Leaves these out: they come with their page. */
function placeMessages(
  page: PagedItems<ChatMessage>,
  messages: readonly ChatMessage[],
): PagedItems<ChatMessage> {
  const { items, nextCursor } = page;
  const oldest = nextCursor ? items.find(({ msgID }) => msgID === nextCursor) : undefined;
  const isOnPage = ({ order }: ChatMessage) => !oldest || order === 0 || order >= oldest.order;
  return { ...page, items: messages.filter(isOnPage).reduce(placeMessage, items) };
}

const describeRefusal = ({ code, description }: ChatResult): string =>
  description ? `${description}, code: ${code}` : '发送失败';
