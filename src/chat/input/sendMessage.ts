import type { OutgoingContent } from '#/platform/chat/chatTypes';

/**
 * Resolves with true once all messages are in the list. On a failure, none is, and the function itself has told the
 * user.
 */
export type SendMessage = (...contents: OutgoingContent[]) => Promise<boolean>;
