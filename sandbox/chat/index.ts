import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import type { ChatQuestion, ChatQuestions } from '#/platform/chat/chatProtocol';
import type { ChatResult } from '#/platform/chat/chatTypes';
import { ApiError } from '../call.ts';
import { jsonReply, notFound, type Reply, readBody } from '../reply.ts';
import * as chat from '../rules/chat.ts';
import type { WorldDatabase } from '../world/index.ts';
import { ChatLink } from './link.ts';
import { findRefusal, kickedOffline } from './proof.ts';

/** Any refusal that no second try mends. Its description is for the person. */
const refused = 80001;

type Answers = {
  [Name in keyof ChatQuestions]: (
    request: ChatQuestions[Name]['request'],
    personId: string,
    device: string,
  ) => ChatQuestions[Name]['data'] extends undefined ? void : ChatQuestions[Name]['data'];
};

/** The chat service: questions come by themselves, events go over links that stay open. */
export class ChatService {
  private readonly server = new WebSocketServer({ noServer: true, maxPayload: 10_000 });
  private readonly links = new Set<ChatLink>();
  private readonly answers: Answers;

  constructor(private readonly database: WorldDatabase) {
    this.answers = {
      logIn: (_, personId, device) => this.logIn(personId, device),
      logOut: (_, personId) => this.logOut(personId),
      listConversations: (page, personId) => chat.listConversations(database, personId, page),
      getConversation: ({ id }, personId) => chat.findConversation(database, personId, id),
      getTotalUnreadCount: (_, personId) => chat.countAllUnread(database, personId),
      markConversationRead: (mark, personId) => chat.markRead(database, personId, mark),
      deleteConversation: (mark, personId) => chat.deletePast(database, personId, mark),
      listMessages: (query, personId) => chat.listMessages(database, personId, query),
      findMessage: ({ msgID }, personId) => chat.findMessage(database, personId, msgID),
      send: ({ id, conversationId, content }, senderId) =>
        chat.send(database, { phoneId: id, conversationId, content, senderId }, Date.now()),
      getUsersInfo: ({ userIds }) => chat.describeUsers(database, userIds),
      getGroup: ({ groupId }, personId) => chat.describeGroup(database, groupId, personId),
      listGroupMembers: ({ groupId, count }, personId) =>
        chat.listGroupMembers(database, groupId, personId).slice(0, count),
    };
  }

  async answer(request: IncomingMessage, name: string): Promise<Reply> {
    if (request.method !== 'POST' || !Object.hasOwn(this.answers, name)) return notFound();
    const question = JSON.parse(String(await readBody(request)));
    const result = this.answerQuestion(name as keyof ChatQuestions, question);
    return { ...jsonReply(200, {}), body: toText(result, request) };
  }

  private answerQuestion<Name extends keyof ChatQuestions>(
    name: Name,
    question: ChatQuestion<Name>,
  ): ChatResult<unknown> {
    const refusal = findRefusal(this.database, question, name === 'logIn');
    if (refusal) return refusal;
    try {
      const personId = chat.personIdOf(question.userId);
      const data = this.answers[name](question.request, personId, question.device);
      return { code: 0, description: '', data };
    } catch (error) {
      if (!(error instanceof ApiError)) throw error;
      return { code: refused, description: error.message };
    }
  }

  private logIn(personId: string, device: string): void {
    chat.takeDevice(this.database, personId, device);
    for (const link of this.listLinks(personId)) {
      if (link.hello?.device !== device) link.refuse(kickedOffline);
    }
  }

  private logOut(personId: string): void {
    chat.leaveDevice(this.database, personId);
    for (const link of this.listLinks(personId)) link.cut();
  }

  private listLinks(personId: string): ChatLink[] {
    return [...this.links].filter(({ hello }) => hello?.userId === chat.imIdOf(personId));
  }

  /** Somebody wants a link that stays open. */
  connect(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    if (request.url !== '/im/events') {
      socket.destroy();
      return;
    }
    this.server.handleUpgrade(request, socket, head, (webSocket) => {
      const link = new ChatLink(webSocket, this.database, (answer) => toText(answer, request));
      this.links.add(link);
      webSocket.once('close', () => this.links.delete(link));
    });
  }

  /** A server waits for its open links before it ends. */
  stop(): void {
    for (const link of this.links) link.cut();
    this.server.close();
  }
}

const linkedFields = ['faceUrl', 'url', 'snapshotUrl', 'image'];

/** Turns the paths of pictures and media into addresses that this phone can open. */
const toText = (answer: unknown, { headers }: IncomingMessage): string =>
  JSON.stringify(answer, (field, value) =>
    linkedFields.includes(field) && String(value).startsWith('/')
      ? `http://${headers.host}${value}`
      : value,
  );
