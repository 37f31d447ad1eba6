import type { ChatMessage } from '#/platform/chat/chatTypes';

/**
 * Inserts or updates a message in a list, newest first. Returns the same list when nothing changes.
 */
export function placeMessage(messages: ChatMessage[], message: ChatMessage): ChatMessage[] {
  const place = messages.findIndex((other) => isSameMessage(other, message));
  const known = messages[place];
  // The event for "sending" may come after the one for "delivered".
  if (known === message || (known?.status === 'delivered' && isWaiting(message))) return messages;
  if (known && keepsPlace(known, message)) return messages.with(place, message);
  const others = known ? messages.toSpliced(place, 1) : messages;
  const older = others.findIndex((other) => !isNewer(other, message));
  return others.toSpliced(older === -1 ? others.length : older, 0, message);
}

/** `msgID` is empty before the service has accepted the message. */
export function isSameMessage(one: ChatMessage, other: ChatMessage): boolean {
  return one.id === other.id || (one.msgID !== '' && one.msgID === other.msgID);
}

const isWaiting = ({ status }: ChatMessage): boolean =>
  status === 'uploading' || status === 'sending';

/** A message moves only when it was refused and is sent again. */
function keepsPlace(before: ChatMessage, after: ChatMessage): boolean {
  return before.order === after.order && (before.status !== 'failed' || !isWaiting(after));
}

function isNewer(other: ChatMessage, { order }: ChatMessage): boolean {
  return order > 0 && (isWaiting(other) || other.order > order);
}
