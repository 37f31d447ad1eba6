import type { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';

/** What a question to the chat service came to. `code` is 0 for a success; data may be missing. */
export interface ChatResult<Data = undefined> {
  code: number;
  description: string;
  data?: Data;
}

export type ConversationKind = 'chat' | 'groupChat';

export interface ChatConversation {
  /** "c2c_" and the other person's id, or "group_" and the group's. */
  id: string;
  kind: ConversationKind;
  /** The other person; empty in a group. */
  userId: string;
  /** Empty between two people. */
  groupId: string;
  showName: string;
  faceUrl: string;
  unreadCount: number;
  /** None once the past has been deleted. */
  lastMessage?: ChatMessage;
}

export type ImMessageStatus = 'uploading' | 'sending' | 'delivered' | 'failed';

export interface ChatMessage {
  /** Given by the phone that wrote it, and kept for good. */
  id: string;
  /** Given by the service once it has accepted the message. Empty while it waits. */
  msgID: string;
  /** As the reader sees it: between two people each side has its own. */
  conversationId: string;
  /** Of what waits or was refused only the id: its sender is known to the app. */
  sender: ChatSender;
  /** Milliseconds since the epoch: of the writing while it waits, then of the service. */
  time: number;
  /**
   * Counts up in each conversation; 0 while the message waits, which stands after all others. A refused
   * one has the order of the message that it stands after.
   */
  order: number;
  status: ImMessageStatus;
  content: MessageContent;
}

export interface ChatSender {
  userId: string;
  nickname: string;
  faceUrl: string;
}

/** Media have a `localUri` of `localFiles` while this phone holds the file itself. */
export type MessageContent =
  | { kind: 'txt'; text: string }
  /** Without a card it is nothing that this app can show. */
  | { kind: 'custom'; card?: MessageCard }
  | { kind: 'image'; url: string; localUri?: string; width: number; height: number }
  | { kind: 'audio'; url: string; localUri?: string; seconds: number }
  | {
      kind: 'video';
      url: string;
      localUri?: string;
      snapshotUrl: string;
      localSnapshotUri?: string;
      seconds: number;
      width: number;
      height: number;
    }
  | { kind: 'groupTips'; tips: GroupTips }
  /** Sent by other apps of the platform. This one names them and shows no more. */
  | { kind: 'file' | 'location' | 'sticker' | 'merger' };

export type MessageKind = MessageContent['kind'];

export interface MessageCard {
  image: string;
  title: string;
  description: string;
}

export type GroupTipsType =
  | 'join'
  | 'invite'
  | 'quit'
  | 'kicked'
  | 'adminSet'
  | 'adminCancelled'
  | 'groupChanged'
  | 'memberChanged';

export interface GroupTips {
  type: GroupTipsType;
  members: readonly ChatSender[];
  operator?: ChatSender;
}

/** What a person sends. Files are uploaded on the way. */
export type OutgoingContent =
  | { kind: 'txt'; text: string }
  /** As it was chosen: it is drawn anew before others get it. */
  | { kind: 'image'; file: File; width: number; height: number }
  | { kind: 'audio'; file: File; seconds: number }
  | {
      kind: 'video';
      file: File;
      snapshot: File;
      seconds: number;
      width: number;
      height: number;
    };

export interface ChatUser extends ChatSender {
  gender: GenderOfPeltra;
  /** Base64 of a `UserExtendAttr`, which names the person in the app. */
  xattr: string;
}

export interface ChatGroup {
  id: string;
  name: string;
  ownerUserId: string;
  memberCount: number;
  /** Nobody can write any more; the past stays readable. */
  isAllMuted: boolean;
  /** Base64 of a `GroupExtendAttr`, which names the party. */
  extendAttr: string;
}

export type GroupMemberRole = 'member' | 'manager' | 'owner';

export interface ChatGroupMember extends ChatSender {
  role: GroupMemberRole;
}
