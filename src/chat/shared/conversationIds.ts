import type { ConversationKind } from '#/platform/chat/chatTypes';

const prefixes: Record<ConversationKind, string> = { chat: 'c2c_', groupChat: 'group_' };

export function kindOfConversationId(id: string): ConversationKind {
  return id.startsWith(prefixes.chat) || id.startsWith('tim_') ? 'chat' : 'groupChat';
}

export const toC2cConversationId = (imId: string) => toImConversationId(imId, 'chat');
export const toGroupConversationId = (chatRoomId: string) =>
  toImConversationId(chatRoomId, 'groupChat');

export function toImConversationId(id: string, kind = kindOfConversationId(id)): string {
  const prefix = prefixes[kind];
  return !id || id.startsWith(prefix) ? id : prefix + id;
}

/** Returns the id of the other person or of the group in the chat service. */
export function stripConversationPrefix(id: string): string {
  const prefix = prefixes[kindOfConversationId(id)];
  return id.startsWith(prefix) ? id.slice(prefix.length) : id;
}
