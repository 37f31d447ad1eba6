/*
 * Makes up the old messages of a chat on demand, so none need to be stored. The order gives the
 * turn and the line, and the turn seeds the choice of talk and speakers.
 */
import { seededRandom } from '../random.ts';
import type { StoredChatMessage } from './chats.ts';
import { readContent } from './talkLines.ts';
import { smallTalks } from './talks.ts';
import { hours } from './time.ts';

const linesOfSmallTalk = 8;
export const smallTalkLength = 10_000;

/** Always returns the same message for the same order. */
export function makeSmallTalk(chatId: string, order: number): StoredChatMessage | undefined {
  if (order < 1 || order > smallTalkLength) return undefined;
  const turn = Math.floor((order - 1) / linesOfSmallTalk);
  const line = (order - 1) % linesOfSmallTalk;
  const random = seededRandom(`small talk ${turn}`);
  const lines = random.pick(smallTalks);
  const speakers = random.sample(chatId.split('~'), 2);
  const turnsSince = smallTalkLength / linesOfSmallTalk - turn;
  return {
    id: `${chatId}#${order}`,
    order,
    phoneId: `${chatId}#${order}`,
    senderId: speakers[line % 2] ?? '',
    time: -hours(turnsSince * 7) + hours(line / 60),
    content: readContent(lines[line] ?? ''),
  };
}
