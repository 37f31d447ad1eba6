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
 * The protocol between phone and chat service, in JSON.
 *
 * Each call is a POST to the service's URL plus the name of the call. The request is a `ChatQuestion`, the
 * response a `ChatResult`, with status 200 also for a refusal. A file is a POST to `media` with the credentials
 * in the headers `X-Chat-User`, `X-Chat-Device` and `X-Chat-Signature`; the result is the URL of the file.
 *
 * Events come over a WebSocket at `events`. The phone sends a `ChatHello` and receives a `ChatWelcome`, or a
 * `ChatResult` that refuses it, and then `ChatEventFrame`s. It sends `{"ping":1}` regularly and receives
 * `{"pong":1}`.
 */

export interface ChatProof {
  userId: string;
  signature: string;
  /** All tabs of a browser are one device. A log-in on another device ends the session of this one. */
  device: string;
}

export interface ChatQuestion<Name extends keyof ChatQuestions> extends ChatProof {
  request: ChatQuestions[Name]['request'];
}

/** A message as the service sends it, without the fields that the phone adds. */
export type WireMessage = Omit<ChatMessage, 'status'>;
export type WireConversation = Omit<ChatConversation, 'lastMessage'> & {
  lastMessage?: WireMessage;
};

export interface ChatQuestions {
  /** Makes this device the user's only one. */
  logIn: { request: object; data: undefined };
  logOut: { request: object; data: undefined };
  /** Newest message first. */
  listConversations: {
    request: { nextSeq: string; count: number };
    data: { conversations: WireConversation[]; nextSeq: string; finished: boolean };
  };
  getConversation: { request: { id: string }; data: WireConversation | undefined };
  getTotalUnreadCount: { request: object; data: number };
  /** Marks messages as read up to this order; later ones stay unread. */
  markConversationRead: { request: { id: string; upToOrder: number }; data: undefined };
  deleteConversation: { request: { id: string; upToOrder: number }; data: undefined };
  /** Newest first; `beforeOrder` 0 asks for the first page. */
  listMessages: {
    request: { conversationId: string; beforeOrder: number; count: number };
    data: WireMessage[];
  };
  findMessage: { request: { msgID: string }; data: WireMessage | undefined };
  /** Idempotent: a retry with the same id gets the first answer again. */
  send: {
    request: { id: string; conversationId: string; content: MessageContent };
    data: WireMessage;
  };
  getUsersInfo: { request: { userIds: readonly string[] }; data: ChatUser[] };
  getGroup: { request: { groupId: string }; data: ChatGroup };
  listGroupMembers: { request: { groupId: string; count: number }; data: ChatGroupMember[] };
}

export interface ChatHello extends ChatProof {
  /** The last stored event and its log; "" and 0 at first. */
  log: string;
  seq: number;
}

/** The events after `seq` follow. In another log the phone starts over from there. */
export interface ChatWelcome {
  log: string;
  seq: number;
  /** Events are missing in between: the phone must load its lists again. */
  isOutdated: boolean;
}

export interface ChatEventFrame {
  /** Counts up by one. */
  seq: number;
  event: ChatEvent;
}

/** Conversations and messages are described from the receiver's side. */
export type ChatEvent =
  | {
      kind: 'message';
      message: WireMessage;
      conversation: WireConversation;
      totalUnreadCount: number;
    }
  /** Read on another device, renamed, or with another picture. */
  | { kind: 'conversationChanged'; conversation: WireConversation; totalUnreadCount: number }
  | { kind: 'conversationDeleted'; id: string; totalUnreadCount: number }
  | { kind: 'groupMuted'; groupId: string; isMuted: boolean }
  | { kind: 'groupGone'; groupId: string }
  | { kind: 'membersEntered'; groupId: string; members: ChatSender[] }
  | { kind: 'memberExited'; groupId: string; member: ChatSender; operator?: ChatSender };
