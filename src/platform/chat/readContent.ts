import type { MessageContent } from './chatTypes';

export const maxVoiceSeconds = 60;

/** Replaces incomplete content, which other apps of the platform send, by an empty card. */
export function readContent(content: MessageContent): MessageContent {
  if (!isWhole(content)) return { kind: 'custom' };
  if (content.kind !== 'audio') return content;
  // Untrusted: the sender's phone sets it.
  const seconds = Math.min(maxVoiceSeconds, Math.max(1, Math.floor(content.seconds) || 1));
  return { ...content, seconds };
}

function isWhole(content: MessageContent | undefined): boolean {
  switch (content?.kind) {
    case undefined:
      return false;
    case 'txt':
      return typeof content.text === 'string';
    case 'groupTips':
      return Array.isArray(content.tips?.members);
    default:
      return true;
  }
}
