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
 * The chat service as the app sees it. What the phone has once learnt is answered from its own store,
 * with or without a network; events keep that store as new as the service.
 */
export interface ChatClient {
  /** Who is logged in; empty for nobody. Set as soon as the person's store is open. */
  readonly userId: string;

  /** What the phone knows of the person can be read from then on, with or without a network. */
  openStore(userId: string): Promise<void>;
  /**
   * Opens the person's store, unless it is open, and settles with the service's answer. Afterwards the
   * client keeps the link by itself.
   */
  logIn(userId: string, signature: string): Promise<ChatResult>;
  /** Forgets what was read. Only what waits to be sent stays, for the same person's next log-in. */
  logOut(): Promise<ChatResult>;

  /** 100 from `nextSeq` on, which starts at "0"; the one with the newest message first. */
  listConversations(nextSeq: string): Promise<ChatResult<ConversationPage>>;
  /** A success without data when there is none. */
  getConversation(id: string): Promise<ChatResult<ChatConversation>>;
  getTotalUnreadCount(): Promise<ChatResult<number>>;
  /** Counts at once here, and at the service as soon as it can be reached. */
  markConversationRead(id: string): Promise<ChatResult>;
  /** The past goes for this person alone; the next message brings the conversation back. */
  deleteConversation(id: string): Promise<ChatResult>;

  /**
   * The newest first. An empty `beforeMsgID` asks for the newest of all, which what waits stands
   * before.
   */
  listMessages(conversationId: string, beforeMsgID: string): Promise<ChatResult<MessagePage>>;
  findMessage(msgID: string): Promise<ChatResult<ChatMessage>>;
  /**
   * Settles once the messages stand in this phone's store. From then on they go by themselves, one after
   * the other in each conversation, also after the app was closed; `messageChanged` tells what
   * became of each.
   */
  sendMessages(
    conversationId: string,
    contents: readonly OutgoingContent[],
  ): Promise<ChatResult<ChatMessage[]>>;
  /** Only a refused message is "failed". It goes again as the last one. */
  resendMessage(id: string): Promise<ChatResult<ChatMessage>>;
  /** A note that never leaves this phone. Empty when there is none. */
  getLocalCustomData(msgID: string): Promise<string>;
  setLocalCustomData(msgID: string, text: string): Promise<void>;

  /** Always asks the service. */
  getUsersInfo(userIds: readonly string[]): Promise<ChatResult<ChatUser[]>>;
  getGroup(groupId: string): Promise<ChatResult<ChatGroup>>;
  /** The first `count` members. */
  listGroupMembers(groupId: string, count: number): Promise<ChatResult<ChatGroupMember[]>>;

  /** Adding one again changes nothing. Returns the function that removes it. */
  addListener(listener: ChatListener): () => void;
  /** Ends the link and closes the store. */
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

/** What happens at the service, each thing once and in its order, after the phone has stored it. */
export interface ChatListener {
  kickedOffline?(): void;
  userSignatureExpired?(): void;
  /** Whether the link to the service stands. */
  connectionChanged?(isConnected: boolean): void;

  conversationsChanged?(conversations: readonly ChatConversation[]): void;
  conversationsDeleted?(ids: readonly string[]): void;
  totalUnreadCountChanged?(count: number): void;
  /** The phone was away for too long: ask for every list anew. */
  listsOutdated?(): void;

  /** Of others, or written by the same person elsewhere. */
  messagesReceived?(messages: readonly ChatMessage[]): void;
  /** One that was sent from here: accepted or refused. `refusal` tells why. */
  messageChanged?(message: ChatMessage, refusal?: ChatResult): void;

  groupMuted?(groupId: string, isMuted: boolean): void;
  groupGone?(groupId: string): void;
  membersEntered?(groupId: string, members: readonly ChatSender[]): void;
  /** With an operator the member was removed, else they left. */
  memberExited?(groupId: string, member: ChatSender, operator?: ChatSender): void;
}
