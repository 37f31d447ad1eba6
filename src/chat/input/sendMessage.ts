import type { OutgoingContent } from '#/platform/chat/chatTypes';

/**
 * Resolves with true once the message stands in the list. Whoever gives this tells the person when
 * it doesn't come to that.
 */
export type SendMessage = (content: OutgoingContent) => Promise<boolean>;
