import type { ChatMessage } from '#/platform/chat/chatTypes';

const maxSilenceMs = 240_000;

/**
 * Whether the time is shown above the message. `older` is the message before it, undefined for the first loaded one;
 * `newer` is the one after it.
 */
export function showsTime(
  message: Pick<ChatMessage, 'time'>,
  { older, newer }: { older?: Pick<ChatMessage, 'time'>; newer?: Pick<ChatMessage, 'time'> },
  now: number,
): boolean {
  if (!older || message.time - older.time > maxSilenceMs) return true;
  return !newer && now - message.time > maxSilenceMs;
}
