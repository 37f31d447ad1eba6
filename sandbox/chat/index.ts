/*
 * Serves the chat of the sandbox: questions and uploads over HTTP, events over WebSockets. A
 * question first meets the misbehaviour set for its method, then the check of its proof, and then
 * its entry in `answers`, which works on the database. The result becomes text last, when paths
 * turn into URLs for the phone that asked. The service keeps its open links in a set, so that a
 * login, a log-out or a change of misbehaviour can reach them.
 */
import { readdir, stat } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { join } from 'node:path';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import type { ChatQuestion, ChatQuestions } from '#/platform/chat/chatProtocol';
import type { ChatResult } from '#/platform/chat/chatTypes';
import { ApiError } from '../call.ts';
import { BrokenConnection, type Misbehaviour } from '../misbehaviour.ts';
import { type ObjectStore, sendFile } from '../objects.ts';
import { jsonReply, notFound, originOf, parseJson, type Reply, readBody } from '../reply.ts';
import { clearDevice, deleteHistory, markRead, send, setDevice } from '../rules/chat.ts';
import type { WorldDatabase } from '../world/index.ts';
import { ChatLink } from './link.ts';
import { findRefusal, kickedOffline } from './proof.ts';
import type { Residents } from './residents.ts';
import {
  countAllUnread,
  describeGroup,
  describeUsers,
  findConversation,
  findMessage,
  imIdOf,
  listConversations,
  listGroupMembers,
  listMessages,
  personIdOf,
} from './sides.ts';

/** The code of all refusals that a retry can't fix. The app shows their description. */
const refused = 80001;

/**
 * Applies to the body of each POST request, questions included, because the body is read before
 * the two are told apart.
 */
const maxFileBytes = 200_000_000;

/** The name of the live links in `misbehave`. */
const eventsMethod = 'im/events';

/**
 * Ties each answer to the request and data types of its question. Questions without data must
 * return nothing.
 */
type Answers = {
  [Name in keyof ChatQuestions]: (
    request: ChatQuestions[Name]['request'],
    personId: string,
    device: string,
  ) => ChatQuestions[Name]['data'] extends undefined ? void : ChatQuestions[Name]['data'];
};

/** The chat service. Calls are HTTP requests, events go over WebSockets. */
export class ChatService {
  /**
   * With `noServer`, upgrades have to be handed over through `connect`.
   */
  private readonly server = new WebSocketServer({ noServer: true, maxPayload: 10_000 });
  private readonly links = new Set<ChatLink>();
  private readonly answers: Answers;

  constructor(
    private readonly database: WorldDatabase,
    private readonly objects: ObjectStore,
    private readonly misbehaviour: Misbehaviour,
    /** Without residents, nobody answers automatically. */
    private readonly residents?: Residents,
  ) {
    this.answers = {
      logIn: (_, personId, device) => this.logIn(personId, device),
      logOut: (_, personId) => this.logOut(personId),
      listConversations: (page, personId) => listConversations(database, personId, page),
      getConversation: ({ id }, personId) => findConversation(database, personId, id),
      getTotalUnreadCount: (_, personId) => countAllUnread(database, personId),
      markConversationRead: (mark, personId) => markRead(database, personId, mark),
      deleteConversation: (mark, personId) => deleteHistory(database, personId, mark),
      listMessages: (query, personId) => listMessages(database, personId, query),
      findMessage: ({ msgID }, personId) => findMessage(database, personId, msgID),
      send: ({ id, conversationId, content }, senderId) => {
        // Looked up before `send`, so that a first sending isn't taken for a repeat. A retry gets
        // its message back, but the residents don't hear it twice.
        const isRepeated = database.chatReceipts.get(`${senderId}/${id}`) !== undefined;
        const sent = { phoneId: id, conversationId, content, senderId };
        const message = send(database, sent, Date.now());
        if (!isRepeated) residents?.hear(message, senderId);
        return message;
      },
      getUsersInfo: ({ userIds }) => describeUsers(database, userIds),
      getGroup: ({ groupId }, personId) => describeGroup(database, groupId, personId),
      listGroupMembers: ({ groupId, count }, personId) =>
        listGroupMembers(database, groupId, personId).slice(0, count),
    };
  }

  async answer(request: IncomingMessage, name: string, part: string): Promise<Reply> {
    // Clips are served for any HTTP method and without misbehaviour. All other names need a POST.
    if (name === 'clips') return sendClip(part, request.headers.range);
    // `hasOwn` keeps inherited names such as 'toString' from passing as questions.
    const isQuestion = Object.hasOwn(this.answers, name);
    if (request.method !== 'POST' || !(isQuestion || name === 'media')) return notFound();
    const body = await readBody(request, maxFileBytes);
    const method = `im/${name}`;
    await this.misbehaviour.strike(method);
    // Read after the wait for `strike`, so a change made in the meantime counts.
    const { code, msg = '', breaksOff } = this.misbehaviour.find(method);
    // A code set for the method replaces the work: no question is answered and no file is stored.
    const result = code
      ? { code: Number(code), description: msg }
      : isQuestion
        ? this.answerQuestion(name as keyof ChatQuestions, parseJson(body))
        : await this.keepFile(request, body);
    // Thrown only now, when the work is done. A message may thus be stored although its phone gets
    // no answer, and the retry must find the receipt.
    if (breaksOff) throw new BrokenConnection();
    // Refusals also have status 200; the phone has to read `code` in the body.
    return { ...jsonReply(200, {}), body: toText(result, request) };
  }

  private async keepFile(request: IncomingMessage, content: Buffer): Promise<ChatResult<string>> {
    const { headers } = request;
    // The body is the file itself, so the proof travels in headers. A missing header becomes the
    // text 'undefined' and is judged like any other value.
    const [userId, device, signature] = ['user', 'device', 'signature'].map((name) =>
      String(headers[`x-chat-${name}`]),
    ) as [string, string, string];
    const refusal = findRefusal(this.database, { userId, device, signature });
    if (refusal) return refusal as ChatResult<never>;
    if (content.length === 0) return { code: refused, description: '文件是空的' };
    const type = headers['content-type'] ?? '';
    const path = await this.objects.store(content, type, personIdOf(userId));
    return { code: 0, description: '', data: `${originOf(request)}${path}` };
  }

  private answerQuestion<Name extends keyof ChatQuestions>(
    name: Name,
    question: ChatQuestion<Name>,
  ): ChatResult<unknown> {
    // Only `logIn` passes true, as it is the call with which a new device takes over from the old
    // one.
    const refusal = findRefusal(this.database, question, name === 'logIn');
    if (refusal) return refusal;
    try {
      const personId = personIdOf(question.userId);
      const data = this.answers[name](question.request, personId, question.device);
      return { code: 0, description: '', data };
    } catch (error) {
      // An `ApiError` becomes a refusal with its message. Other errors are thrown on, so that
      // defects aren't shown as refusals.
      if (!(error instanceof ApiError)) throw error;
      return { code: refused, description: error.message };
    }
  }

  /**
   * Stores the new device first, then refuses the links of other devices. Links of the same device
   * stay open, so two tabs can go on side by side.
   */
  private logIn(personId: string, device: string): void {
    setDevice(this.database, personId, device);
    this.residents?.greet(personId);
    for (const link of this.listLinks(personId)) {
      if (link.hello?.device !== device) link.refuse(kickedOffline);
    }
  }

  private logOut(personId: string): void {
    clearDevice(this.database, personId);
    // Cut without a reason, unlike the links that a login on another device ends.
    for (const link of this.listLinks(personId)) link.cut();
  }

  private listLinks(personId: string): ChatLink[] {
    // Links that haven't sent their hello belong to nobody yet and are left out.
    return [...this.links].filter(({ hello }) => hello?.userId === imIdOf(personId));
  }

  /** Accepts a WebSocket. */
  connect(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const { unreachable } = this.misbehaviour.find(eventsMethod);
    if (request.url !== '/im/events' || unreachable) {
      // Destroyed without an HTTP answer, so the phone sees a broken connection and not a refusal.
      // The URL must match exactly, without a query.
      socket.destroy();
      return;
    }
    this.server.handleUpgrade(request, socket, head, (webSocket) => {
      // The link gets functions instead of values, so it meets the misbehaviour of the moment at
      // each use. `toText` keeps the request of the upgrade, which supplies the origin for URLs.
      const link = new ChatLink(webSocket, this.database, {
        toText: (answer) => toText(answer, request),
        findMishap: () => this.misbehaviour.find(eventsMethod),
      });
      this.links.add(link);
      webSocket.once('close', () => this.links.delete(link));
    });
  }

  /** Call when `misbehave` has changed. */
  applyMisbehaviour(): void {
    // Reachable links are all asked to resume; one that is still silent ignores this, the others
    // handle what they held back and send missed events.
    const { unreachable } = this.misbehaviour.find(eventsMethod);
    for (const link of this.links) {
      if (unreachable) link.cut();
      else link.resume();
    }
  }

  /** The HTTP server can't stop while WebSockets are open. */
  stop(): void {
    this.residents?.stop();
    for (const link of this.links) link.cut();
    this.server.close();
  }
}

const clips = join(import.meta.dirname, 'clips');

/** Media in messages of the sandbox's own people. */
async function sendClip(name: string, range?: string): Promise<Reply> {
  // The name must equal an entry of the folder, so a name with a path in it finds nothing.
  if (!(await readdir(clips)).includes(name)) return notFound();
  const file = join(clips, name);
  const { size: contentLength } = await stat(file);
  // The type follows from the start of the file name: whatever doesn't begin with 'voice' is
  // served as video.
  const contentType = name.startsWith('voice') ? 'audio/mp4' : 'video/mp4';
  return sendFile({ file, contentType, contentLength }, range);
}

/**
 * The replacer below sees fields at any depth. A `url` of '/a.png' gets the origin of the request
 * in front, while a value without the leading slash, or the same text in another field, stays as
 * it is.
 */
const linkedFields = ['faceUrl', 'url', 'snapshotUrl', 'image'];

/** Makes URLs from the paths of pictures and media. */
const toText = (answer: unknown, request: IncomingMessage): string =>
  JSON.stringify(answer, (field, value) =>
    linkedFields.includes(field) && String(value).startsWith('/')
      ? `${originOf(request)}${value}`
      : value,
  );
