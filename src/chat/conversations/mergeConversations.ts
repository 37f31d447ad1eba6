import type { ChatConversation } from '#/platform/chat/chatTypes';

/** By id; nothing stands for a conversation that is gone. */
type ConversationChanges = ReadonlyMap<string, ChatConversation | undefined>;

const timeOf = (conversation: ChatConversation | undefined) => conversation?.lastMessage?.time ?? 0;

/**
 * The one with the newest message first. While more pages are to come, what is older than the rows
 * that are here comes with its page.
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
