import type { ChatMessage } from '#/platform/chat/chatTypes';

/**
 * The list, newest first, with the message in its place, whether it is new, has been accepted, was
 * refused or goes once more. The list itself comes back when it already shows just that.
 */
export function placeMessage(messages: ChatMessage[], message: ChatMessage): ChatMessage[] {
  const place = messages.findIndex((other) => isSameMessage(other, message));
  const known = messages[place];
  // The store tells "it waits" late: the message may have been delivered by then.
  if (known === message || (known?.status === 'delivered' && isWaiting(message))) return messages;
  if (known && keepsPlace(known, message)) return messages.with(place, message);
  const others = known ? messages.toSpliced(place, 1) : messages;
  const older = others.findIndex((other) => !isNewer(other, message));
  return others.toSpliced(older === -1 ? others.length : older, 0, message);
}

/** Only a message that has been accepted has an id of the service. */
export function isSameMessage(one: ChatMessage, other: ChatMessage): boolean {
  return one.id === other.id || (one.msgID !== '' && one.msgID === other.msgID);
}

const isWaiting = ({ status }: ChatMessage): boolean =>
  status === 'uploading' || status === 'sending';

/** A refused message stays where it is until it is sent again, as the last one. */
function keepsPlace(before: ChatMessage, after: ChatMessage): boolean {
  return before.order === after.order && (before.status !== 'failed' || !isWaiting(after));
}

function isNewer(other: ChatMessage, { order }: ChatMessage): boolean {
  return order > 0 && (isWaiting(other) || other.order > order);
}
