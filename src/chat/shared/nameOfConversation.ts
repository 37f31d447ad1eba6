import type { ChatConversation } from '#/platform/chat/chatTypes';

/** New users have no name yet. */
export const nameOfConversation = ({
  kind,
  showName,
}: Pick<ChatConversation, 'kind' | 'showName'>): string =>
  showName || (kind === 'groupChat' ? '群组' : '新朋友');
