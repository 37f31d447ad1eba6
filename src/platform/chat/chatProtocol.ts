import type {
  ChatConversation,
  ChatGroup,
  ChatGroupMember,
  ChatMessage,
  ChatSender,
  ChatUser,
  MessageContent,
} from './chatTypes';

/*
 * What phone and service say to each other, as JSON.
 *
 * A question is a POST to the service's address with its name at the end: `ChatQuestion` goes up, a
 * `ChatResult` comes down, with status 200 also for a refusal. A file is a POST to `media` with the
 * same proof in its headers `X-Chat-User`, `X-Chat-Device` and `X-Chat-Signature`; the answer's
 * data is its address.
 *
 * Events come over a WebSocket at `events`. The phone begins with a `ChatHello` and gets a
 * `ChatWelcome` or a `ChatResult` that refuses it, then `ChatEventFrame`s. It sends `{"ping":1}` now
 * and then and gets `{"pong":1}`.
 */

export interface ChatProof {
  userId: string;
  signature: string;
  /** All tabs of one browser are one device. A log-in on another one throws this one out. */
  device: string;
}

export interface ChatQuestion<Name extends keyof ChatQuestions> extends ChatProof {
  request: ChatQuestions[Name]['request'];
}

/** A message as it travels: what the phone adds for itself is not in it. */
export type WireMessage = Omit<ChatMessage, 'status'>;
export type WireConversation = Omit<ChatConversation, 'lastMessage'> & {
  lastMessage?: WireMessage;
};

export interface ChatQuestions {
  /** Makes this device the person's one. */
  logIn: { request: object; data: undefined };
  logOut: { request: object; data: undefined };
  /** Those with the newest messages first. */
  listConversations: {
    request: { nextSeq: string; count: number };
    data: { conversations: WireConversation[]; nextSeq: string; finished: boolean };
  };
  getConversation: { request: { id: string }; data: WireConversation | undefined };
  getTotalUnreadCount: { request: object; data: number };
  /** Everything up to this message is read; what came since is not. */
  markConversationRead: { request: { id: string; upToOrder: number }; data: undefined };
  deleteConversation: { request: { id: string; upToOrder: number }; data: undefined };
  /** The newest first; `beforeOrder` 0 asks for the newest of all. */
  listMessages: {
    request: { conversationId: string; beforeOrder: number; count: number };
    data: WireMessage[];
  };
  findMessage: { request: { msgID: string }; data: WireMessage | undefined };
  /** Repeated with the same id it is counted once, and answered as the first time. */
  send: {
    request: { id: string; conversationId: string; content: MessageContent };
    data: WireMessage;
  };
  getUsersInfo: { request: { userIds: readonly string[] }; data: ChatUser[] };
  getGroup: { request: { groupId: string }; data: ChatGroup };
  listGroupMembers: { request: { groupId: string; count: number }; data: ChatGroupMember[] };
}

export interface ChatHello extends ChatProof {
  /** The last event that the phone has stored, and the log that it was in; "" and 0 at first. */
  log: string;
  seq: number;
}

/** With `seq` the events after the phone's own one follow. In another log it begins anew after `seq`. */
export interface ChatWelcome {
  log: string;
  seq: number;
  /** Events are missing in between: the phone forgets its lists and asks for them again. */
  isOutdated: boolean;
}

export interface ChatEventFrame {
  /** One more than that of the event before. */
  seq: number;
  event: ChatEvent;
}

/** Each conversation and message as the person sees it who is told. */
export type ChatEvent =
  | {
      kind: 'message';
      message: WireMessage;
      conversation: WireConversation;
      totalUnreadCount: number;
    }
  /** Read elsewhere, renamed, or with another face. */
  | { kind: 'conversationChanged'; conversation: WireConversation; totalUnreadCount: number }
  | { kind: 'conversationDeleted'; id: string; totalUnreadCount: number }
  | { kind: 'groupMuted'; groupId: string; isMuted: boolean }
  | { kind: 'groupGone'; groupId: string }
  | { kind: 'membersEntered'; groupId: string; members: ChatSender[] }
  | { kind: 'memberExited'; groupId: string; member: ChatSender; operator?: ChatSender };
