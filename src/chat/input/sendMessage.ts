import type { OutgoingContent } from '#/platform/chat/chatTypes';

/**
 * Resolves with true once the messages stand in the list, all or none of them. Whoever gives this tells
 * the person when it doesn't come to that.
 */
export type SendMessage = (...contents: OutgoingContent[]) => Promise<boolean>;
