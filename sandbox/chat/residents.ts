import type { WireMessage } from '#/platform/chat/chatProtocol';
import { ApiError } from '../call.ts';
import { seededRandom } from '../random.ts';
import { markRead, type SentMessage, say, send } from '../rules/chat.ts';
import type { WorldDatabase } from '../world/index.ts';
import { secretary } from '../world/people.ts';
import { readContent } from '../world/talkLines.ts';
import { answersOfSecretary, chooseAnswer, greeting, isFarewell } from './answers.ts';
import { findPartner, imIdOf, listSeats, toChatId, toConversationId } from './sides.ts';

const timeToRead = 700;
/** Long enough to see that somebody has really gone. */
const absence = 30_000;

/** Those who have come by the log-in are people of flesh and blood. */
const isNewcomer = (personId: string) => personId.startsWith('u-');

/** The sandbox's people, who read and answer while nobody is logged in as them. */
export class Residents {
  private readonly timers = new Map<string, NodeJS.Timeout>();
  private readonly turns = new Map<string, number>();

  constructor(private readonly database: WorldDatabase) {}

  /** Nobody's first look at their messages shall find an empty page. It comes once. */
  greet(personId: string): void {
    if (!isNewcomer(personId)) return;
    const message: SentMessage = {
      senderId: secretary.id,
      conversationId: `c2c_${imIdOf(personId)}`,
      phoneId: `greeting-${personId}`,
      content: { kind: 'txt', text: greeting },
    };
    send(this.database, message, Date.now());
  }

  hear(message: WireMessage, senderId: string): void {
    const chatId = toChatId(message.conversationId, senderId);
    const random = seededRandom(`answer to ${message.msgID}`);
    const isGroup = message.conversationId.startsWith('group_');
    const readerId = isGroup
      ? this.findTalkative(chatId, senderId, message)
      : findPartner(chatId, senderId);
    if (!readerId || !this.isAtHome(readerId)) return;

    const turn = (this.turns.get(chatId) ?? 0) + 1;
    const delay = turn > 1 && isFarewell(turn - 1) ? absence : timeToRead;
    this.wait(chatId, delay, () => {
      const id = toConversationId(chatId, readerId);
      markRead(this.database, readerId, { id, upToOrder: message.order });
      this.wait(chatId, random.between(600, 1800), () => {
        this.turns.set(chatId, turn);
        const line =
          readerId === secretary.id
            ? random.pick(answersOfSecretary)
            : chooseAnswer(message.content, turn, random);
        const content = readContent(line);
        this.answer({ senderId: readerId, conversationId: id, content });
      });
    });
  }

  stop(): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
  }

  /** In a group not everything is answered, but most questions are. */
  private findTalkative(
    groupId: string,
    senderId: string,
    { msgID, content }: WireMessage,
  ): string | undefined {
    const random = seededRandom(`who answers ${msgID}`);
    const isQuestion = content.kind === 'txt' && /[?？吗]/.test(content.text);
    if (!random.chance(isQuestion ? 0.9 : 0.4)) return undefined;
    const members = listSeats(this.database, groupId).map(({ personId }) => personId);
    return random
      .sample(members, members.length)
      .find((id) => id !== senderId && this.isAtHome(id));
  }

  /** Whoever writes more before an answer has come gets one answer to the last of it. */
  private wait(chatId: string, delay: number, act: () => void): void {
    clearTimeout(this.timers.get(chatId));
    this.timers.set(chatId, setTimeout(act, delay));
  }

  private answer(words: Parameters<typeof say>[1]): void {
    try {
      // Somebody may have logged in meanwhile, and speaks for themselves.
      if (this.isAtHome(words.senderId)) say(this.database, words, Date.now());
    } catch (error) {
      // Blocked, or the group has ended.
      if (!(error instanceof ApiError)) throw error;
    }
  }

  private isAtHome(personId: string): boolean {
    const isLoggedIn = this.database.sessions.find((session) => session.personId === personId);
    return !isNewcomer(personId) && !isLoggedIn;
  }
}
