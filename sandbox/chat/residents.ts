import type { WireMessage } from '#/platform/chat/chatProtocol';
import { ApiError } from '../call.ts';
import { seededRandom } from '../random.ts';
import { markRead, type SentMessage, send, sendWithoutPhone } from '../rules/chat.ts';
import type { WorldDatabase } from '../world/index.ts';
import { secretary } from '../world/people.ts';
import { readContent } from '../world/talkLines.ts';
import { answersOfSecretary, chooseAnswer, greeting, isFarewell } from './answers.ts';
import { findPartner, imIdOf, listSeats, toChatId, toConversationId } from './sides.ts';

const timeToRead = 700;
/** Milliseconds before a person answers again after a goodbye. */
const absenceMs = 30_000;

/** Accounts created by a login belong to real users. */
const isNewcomer = (personId: string) => personId.startsWith('u-');

/** The sandbox's people, who read and answer messages while nobody is logged in as them. */
export class Residents {
  private readonly timers = new Map<string, NodeJS.Timeout>();
  private readonly turns = new Map<string, number>();

  constructor(private readonly database: WorldDatabase) {}

  /** Sends a first message, so that new users don't find an empty list. Idempotent. */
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
    const delay = turn > 1 && isFarewell(turn - 1) ? absenceMs : timeToRead;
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

  /** In a group, people answer most questions, but not all messages. */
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

  /** Debounced: several messages in a row get one answer, to the last one. */
  private wait(chatId: string, delay: number, act: () => void): void {
    clearTimeout(this.timers.get(chatId));
    this.timers.set(chatId, setTimeout(act, delay));
  }

  private answer(words: Parameters<typeof sendWithoutPhone>[1]): void {
    try {
      // A tester may have logged in as this person meanwhile.
      if (this.isAtHome(words.senderId)) sendWithoutPhone(this.database, words, Date.now());
    } catch (error) {
      // The person was blocked, or the group has ended.
      if (!(error instanceof ApiError)) throw error;
    }
  }

  private isAtHome(personId: string): boolean {
    const isLoggedIn = this.database.sessions.find((session) => session.personId === personId);
    return !isNewcomer(personId) && !isLoggedIn;
  }
}
