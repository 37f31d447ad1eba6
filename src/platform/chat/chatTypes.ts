import type { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';

/** The result of a call to the chat service. `code` is 0 for a success, where data may be missing, too. */
export interface ChatResult<Data = undefined> {
  code: number;
  description: string;
  data?: Data;
}

export type ConversationKind = 'chat' | 'groupChat';

export interface ChatConversation {
  /** "c2c_" plus the other user's id, or "group_" plus the group's id. */
  id: string;
  kind: ConversationKind;
  /** The other person; empty in a group. */
  userId: string;
  /** Empty between two people. */
  groupId: string;
  showName: string;
  faceUrl: string;
  unreadCount: number;
  /** Undefined after the history was deleted. */
  lastMessage?: ChatMessage;
}

export type ImMessageStatus = 'uploading' | 'sending' | 'delivered' | 'failed';

export interface ChatMessage {
  /** Chosen by the sending phone, and told to its user only: for others, it is the `msgID`. Never changes. */
  id: string;
  /** Chosen by the service when it accepts the message. Empty before. */
  msgID: string;
  /** Between two people, each side has its own id for the conversation. */
  conversationId: string;
  /** Only the id is set on messages that aren't accepted: their sender is the user. */
  sender: ChatSender;
  /** Milliseconds since the epoch, by the phone's clock until the service has accepted the message. */
  time: number;
  /**
   * Counts up in each conversation. 0 for a message that waits: it is shown as the newest. A refused message has
   * the order of the message before it.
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

/** `localUri` is set while this phone has the file itself (`localFiles`). */
export type MessageContent =
  | { kind: 'txt'; text: string }
  /** Without a card, the app can't show it. */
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
  /** Sent by other apps of the platform. This app shows only the name of the kind. */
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

/** Content before it is sent. The client uploads its files. */
export type OutgoingContent =
  | { kind: 'txt'; text: string }
  /** The original. The client compresses it before the upload. */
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
  /** True if the group is closed. The history stays readable. */
  isAllMuted: boolean;
  /** Base64 of a `GroupExtendAttr`, which names the party. */
  extendAttr: string;
}

export type GroupMemberRole = 'member' | 'manager' | 'owner';

export interface ChatGroupMember extends ChatSender {
  role: GroupMemberRole;
}
