import type { ChatConversation } from '#/platform/chat/chatTypes';

/** By id. Undefined for a deleted conversation. */
type ConversationChanges = ReadonlyMap<string, ChatConversation | undefined>;

const timeOf = (conversation: ChatConversation | undefined) => conversation?.lastMessage?.time ?? 0;

/**
 * Newest message first. While more pages follow, a changed conversation that is older than all loaded ones is left
 * out: it comes with its page.
 */
export function mergeConversations(
  shown: readonly ChatConversation[],
  changes: ConversationChanges,
  hasMore: boolean,
): ChatConversation[] {
  const oldest = hasMore ? timeOf(shown.at(-1)) : 0;
  const kept = shown.filter(({ id }) => !changes.has(id));
  const changed = [...changes.values()].filter((conversation) => conversation !== undefined);
  return [...kept, ...changed.filter((conversation) => timeOf(conversation) >= oldest)].sort(
    (a, b) => timeOf(b) - timeOf(a),
  );
}
