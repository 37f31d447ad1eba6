import type {
  ChatConversation,
  ChatGroup,
  ChatGroupMember,
  ChatMessage,
  ChatResult,
  ChatSender,
  ChatUser,
  OutgoingContent,
} from './chatTypes';

export { chatCode } from './chatCodes';

/**
 * The chat service as the app sees it. Answers come from a local cache, also without a network. Events from the
 * service keep the cache up to date.
 */
export interface ChatClient {
  /** The logged-in user, or empty. Set as soon as the local database is open. */
  readonly userId: string;

  /** Opens the user's local database: cached chats can be read from then on, also without a network. */
  openStore(userId: string): Promise<void>;
  /**
   * Opens the user's local database if necessary, and settles with the service's answer. Afterwards the client
   * reconnects by itself.
   */
  logIn(userId: string, signature: string): Promise<ChatResult>;
  /** Deletes the cache. Only unsent messages stay, for the next log-in of the same user. */
  logOut(): Promise<ChatResult>;

  /** A page of 100 from the cursor `nextSeq`, which starts at "0". Newest message first. */
  listConversations(nextSeq: string): Promise<ChatResult<ConversationPage>>;
  /** A success without data when there is none. */
  getConversation(id: string): Promise<ChatResult<ChatConversation>>;
  getTotalUnreadCount(): Promise<ChatResult<number>>;
  /** Changes the local count at once. The service is told as soon as it can be reached. */
  markConversationRead(id: string): Promise<ChatResult>;
  /** Deletes the history for this user only. The next message brings the conversation back. */
  deleteConversation(id: string): Promise<ChatResult>;

  /**
   * Newest first. An empty `beforeMsgID` asks for the first page, which begins with the messages that still wait
   * to be sent. Without a connection, it may have only these, and `hasMore` is true. With `needsHistory`, it waits for
   * the connection instead, and fails without one.
   */
  listMessages(
    conversationId: string,
    beforeMsgID: string,
    needsHistory?: boolean,
  ): Promise<ChatResult<MessagePage>>;
  findMessage(msgID: string): Promise<ChatResult<ChatMessage>>;
  /**
   * Settles once the messages are stored on this phone. The client then sends them in the background, one after
   * the other in each conversation, also after a restart of the app. `messageChanged` tells the result of each.
   */
  sendMessages(
    conversationId: string,
    contents: readonly OutgoingContent[],
  ): Promise<ChatResult<ChatMessage[]>>;
  /** For a refused message, the only kind that is "failed". It is sent again as the last one. */
  resendMessage(id: string): Promise<ChatResult<ChatMessage>>;
  /** A local note on a message, never sent. Empty when there is none. */
  getLocalCustomData(msgID: string): Promise<string>;
  setLocalCustomData(msgID: string, text: string): Promise<void>;

  /** Never answers from the cache. */
  getUsersInfo(userIds: readonly string[]): Promise<ChatResult<ChatUser[]>>;
  getGroup(groupId: string): Promise<ChatResult<ChatGroup>>;
  /** The first `count` members. */
  listGroupMembers(groupId: string, count: number): Promise<ChatResult<ChatGroupMember[]>>;

  /** Adding a listener twice changes nothing. Returns the function that removes it. */
  addListener(listener: ChatListener): () => void;
  /** Disconnects and closes the database. */
  dispose(): void;
}

export interface ConversationPage {
  conversations: ChatConversation[];
  nextSeq: string;
  finished: boolean;
}

export interface MessagePage {
  messages: ChatMessage[];
  hasMore: boolean;
}

/** Events of the service, each exactly once and in order, after they have been stored on the phone. */
export interface ChatListener {
  kickedOffline?(): void;
  userSignatureExpired?(): void;
  connectionChanged?(isConnected: boolean): void;

  conversationsChanged?(conversations: readonly ChatConversation[]): void;
  conversationsDeleted?(ids: readonly string[]): void;
  totalUnreadCountChanged?(count: number): void;
  /** The phone was offline for too long to catch up: load all lists again. */
  listsOutdated?(): void;

  /** From other people, or from the same user on another device. */
  messagesReceived?(messages: readonly ChatMessage[]): void;
  /** A message sent from here was accepted or refused. `refusal` tells why. */
  messageChanged?(message: ChatMessage, refusal?: ChatResult): void;

  groupMuted?(groupId: string, isMuted: boolean): void;
  groupGone?(groupId: string): void;
  membersEntered?(groupId: string, members: readonly ChatSender[]): void;
  /** `operator` is set when the member was removed by somebody else. */
  memberExited?(groupId: string, member: ChatSender, operator?: ChatSender): void;
}
