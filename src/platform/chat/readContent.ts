import type { MessageContent } from './chatTypes';

export const maxVoiceSeconds = 60;

/**
 * Content as this app can show it. Other apps of the platform send more kinds than this one, and leave
 * parts out: without them a message is a card that nobody can read.
 */
export function readContent(content: MessageContent): MessageContent {
  if (!isWhole(content)) return { kind: 'custom' };
  if (content.kind !== 'audio') return content;
  // The length is what the sender claims.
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
