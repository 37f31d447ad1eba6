import type { ChatMessage } from '#/platform/chat/chatTypes';

const longestSilenceMs = 240_000;

/**
 * Whether the message's time stands above it. `older` is the message before it, none above the first
 * one that is loaded; `newer` is the one after it.
 */
export function showsTime(
  message: Pick<ChatMessage, 'time'>,
  { older, newer }: { older?: Pick<ChatMessage, 'time'>; newer?: Pick<ChatMessage, 'time'> },
  now: number,
): boolean {
  if (!older || message.time - older.time > longestSilenceMs) return true;
  return !newer && now - message.time > longestSilenceMs;
}
