import type { GroupTipsType, MessageContent } from '#/platform/chat/chatTypes';

/** A conversation as the service keeps it, one for all who are in it. */
export interface Chat {
  /** Both people's ids, or the group's. */
  id: string;
  /** How many messages it has had; the last one has this order. */
  lastOrder: number;
  /** Only in a group. */
  group?: ChatRoom;
}

export interface ChatRoom {
  postId: string;
  ownerId: string;
  /** Nobody can write any more. */
  isMuted: boolean;
  /** Those whom the owner doesn't want to see again. */
  bannedIds: string[];
}

/** One person's side of a conversation. */
export interface ChatSeat {
  /** `<chat>/<person>` */
  id: string;
  chatId: string;
  personId: string;
  /** Has left, or was removed. */
  isGone: boolean;
  /** The last message before they came. */
  enteredAfter: number;
  readUpTo: number;
  /** What stands up to here is gone for this person alone. */
  deletedUpTo: number;
}

/** Media and faces are paths on this server; people stand for themselves by their ids. */
export type StoredContent =
  | Exclude<MessageContent, { kind: 'groupTips' }>
  | { kind: 'groupTips'; type: GroupTipsType; memberIds: string[]; operatorId?: string };

export interface StoredChatMessage {
  /** `<chat>#<order>` */
  id: string;
  order: number;
  /** The id that the phone has given. */
  phoneId: string;
  senderId: string;
  time: number;
  content: StoredContent;
}

export interface ChatWorld {
  chats: Chat[];
  chatSeats: ChatSeat[];
  chatMessages: StoredChatMessage[];
  /** By `<sender>/<the phone's id>`: the message that a repeated one has become. */
  chatReceipts: { id: string; messageId: string }[];
  /** By the person's id: the one device that they are logged in with. */
  chatDevices: { id: string; device: string }[];
}

export const createChats = (): ChatWorld => ({
  chats: [],
  chatSeats: [],
  chatMessages: [],
  chatReceipts: [],
  chatDevices: [],
});
