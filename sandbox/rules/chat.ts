import { create, toBinary } from '@bufbuild/protobuf';
import type { ChatEvent, WireConversation, WireMessage } from '#/platform/chat/chatProtocol';
import type {
  ChatGroup,
  ChatGroupMember,
  ChatSender,
  ChatUser,
  MessageContent,
} from '#/platform/chat/chatTypes';
import { GroupExtendAttrSchema, UserExtendAttrSchema } from '#/proto/gen/im_pb';
import { ApiError } from '../call.ts';
import { eventLogsOf } from '../chat/eventLogs.ts';
import type { Database, ReadonlyDatabase } from '../records.ts';
import type { CampaignWorld } from '../world/campaigns.ts';
import type {
  Chat,
  ChatSeat,
  ChatWorld,
  StoredChatMessage,
  StoredContent,
} from '../world/chats.ts';
import type { Block } from '../world/follows.ts';
import type { Person } from '../world/people.ts';

/*
 * All that can happen to conversations, their messages and groups. Whoever acts is named by id, and
 * everybody sees a conversation from their own side. What changes is told to the people's logs.
 */

const longestText = 5000;

export type ChatBooks = ReadonlyDatabase<
  ChatWorld & Pick<CampaignWorld, 'posts'> & { people: Person[]; blocks: Block[] }
>;

/** The only place where the books are opened for writing. */
const write = (books: ChatBooks) => books as ChatBooks & Database<ChatWorld>;

export const imIdOf = (personId: string) => `im-${personId}`;
export const personIdOf = (imId: string) => imId.replace(/^im-/, '');

/** Between two people there is one conversation, whoever begins it. */
const toPairId = (one: string, other: string) => [one, other].sort().join('~');

const isForPair = (chatId: string) => chatId.includes('~');

const findPartner = (chatId: string, personId: string) =>
  chatId.split('~').find((id) => id !== personId) ?? '';

function toChatId(conversationId: string, readerId: string): string {
  if (conversationId.startsWith('group_')) return conversationId.slice('group_'.length);
  return toPairId(readerId, personIdOf(conversationId.replace(/^c2c_/, '')));
}

const toConversationId = (chatId: string, readerId: string) =>
  isForPair(chatId) ? `c2c_${imIdOf(findPartner(chatId, readerId))}` : `group_${chatId}`;

export interface Letter {
  senderId: string;
  /** As the sender sees it. */
  conversationId: string;
  /** The phone's id: however often it comes, it is one message. */
  phoneId: string;
  content: MessageContent;
}

/** Answers the message as its sender sees it. */
export function send(books: ChatBooks, letter: Letter, now: number): WireMessage {
  const { senderId, conversationId, phoneId } = letter;
  const chatId = toChatId(conversationId, senderId);
  const receipt = books.chatReceipts.get(`${senderId}/${phoneId}`);
  const message =
    (receipt && books.chatMessages.get(receipt.messageId)) ?? accept(books, chatId, letter, now);
  return describeMessage(books, message, senderId);
}

function accept(books: ChatBooks, chatId: string, letter: Letter, now: number): StoredChatMessage {
  const { senderId, conversationId, phoneId } = letter;
  if (conversationId.startsWith('group_')) checkMayWriteInGroup(books, chatId, senderId);
  else checkMayWriteTo(books, findPartner(chatId, senderId), senderId);
  return append(books, chatId, { senderId, phoneId, content: readContent(letter.content) }, now);
}

function checkMayWriteTo(books: ChatBooks, partnerId: string, senderId: string): void {
  const partner = books.people.get(partnerId);
  if (!partner || partner.deactivated) throw refuse('USER_GONE', '对方账号不存在或已注销');
  if (partnerId === senderId) throw refuse('OWN_ACCOUNT', '不能给自己发消息');
  if (books.blocks.get(`${partnerId}-${senderId}`)) {
    throw refuse('BLOCKED', '对方暂时不接收你的消息');
  }
}

function checkMayWriteInGroup(books: ChatBooks, groupId: string, senderId: string): void {
  const { group } = findGroupOf(books, groupId, senderId);
  if (group.isMuted) throw refuse('GROUP_ENDED', '群聊已解散，无法发送消息');
}

/** Keeps what belongs to the message, and nothing of the phone that it comes from. */
function readContent(content: MessageContent): StoredContent {
  switch (content.kind) {
    case 'txt':
      if (!content.text.trim()) throw refuse('EMPTY', '不能发送空白消息');
      if (content.text.length > longestText) throw refuse('TOO_LONG', '消息太长了');
      return { kind: 'txt', text: content.text };
    case 'image': {
      const { kind, url, width, height } = content;
      return { kind, url: toOwnPath(url), width, height };
    }
    case 'audio': {
      const { kind, url, seconds } = content;
      return { kind, url: toOwnPath(url), seconds };
    }
    case 'video': {
      const { kind, url, snapshotUrl, seconds, width, height } = content;
      const media = { url: toOwnPath(url), snapshotUrl: toOwnPath(snapshotUrl) };
      return { kind, ...media, seconds, width, height };
    }
    default:
      throw refuse('UNKNOWN_KIND', '暂不支持发送这种消息');
  }
}

/** Media are kept here, whatever name the phone knows this server by. */
function toOwnPath(url: string): string {
  const path = URL.canParse(url) ? new URL(url).pathname : url;
  if (!/^\/objects\/[\w-]+$/.test(path)) throw refuse('NO_MEDIA', '文件还没有上传成功');
  return path;
}

interface NewMessage {
  senderId: string;
  phoneId?: string;
  content: StoredContent;
}

function append(
  books: ChatBooks,
  chatId: string,
  { senderId, phoneId, content }: NewMessage,
  now: number,
): StoredChatMessage {
  const { chats, chatMessages, chatReceipts, chatSeats } = write(books);
  const known = chats.get(chatId);
  if (!known) for (const id of chatId.split('~')) takeSeat(books, chatId, id);
  const chat = chats.put({ id: chatId, ...known, lastOrder: (known?.lastOrder ?? 0) + 1 });
  const order = chat.lastOrder;
  const id = `${chatId}#${order}`;
  const lastTime = findMessageAt(books, chatId, order - 1)?.time ?? 0;
  const message = chatMessages.put({
    id,
    order,
    phoneId: phoneId ?? id,
    senderId,
    time: Math.max(now, lastTime),
    content,
  });
  if (phoneId) chatReceipts.put({ id: `${senderId}/${phoneId}`, messageId: id });
  // Whoever writes has read what stands above.
  const seat = chatSeats.get(`${chatId}/${senderId}`);
  if (phoneId && seat) chatSeats.put({ ...seat, readUpTo: order });
  tellAll(books, chat, (personId) => ({
    kind: 'message',
    message: describeMessage(books, message, personId),
    conversation: describeConversation(books, chat, personId),
    totalUnreadCount: countAllUnread(books, personId),
  }));
  return message;
}

function takeSeat(books: ChatBooks, chatId: string, personId: string, readUpTo = 0): void {
  const id = `${chatId}/${personId}`;
  const { deletedUpTo = 0 } = books.chatSeats.get(id) ?? {};
  write(books).chatSeats.put({ id, chatId, personId, isGone: false, readUpTo, deletedUpTo });
}

/** Those who have never been here have no log, and miss nothing. */
function tellAll(books: ChatBooks, chat: Chat, describe: (personId: string) => ChatEvent): void {
  const logs = eventLogsOf(books);
  for (const { personId } of listSeats(books, chat.id)) {
    logs.find(personId)?.append(describe(personId));
  }
}

const listSeats = ({ chatSeats }: ChatBooks, chatId: string): ChatSeat[] =>
  chatSeats.filter((seat) => seat.chatId === chatId && !seat.isGone);

const findMessageAt = ({ chatMessages }: ChatBooks, chatId: string, order: number) =>
  chatMessages.get(`${chatId}#${order}`);

/** From now on this is the person's one device. */
export function takeDevice(books: ChatBooks, personId: string, device: string): void {
  if (books.chatDevices.get(personId)?.device === device) return;
  write(books).chatDevices.put({ id: personId, device });
}

export const leaveDevice = (books: ChatBooks, personId: string): void =>
  write(books).chatDevices.remove(personId);

/** Everything up to this message is read. */
export function markRead(
  books: ChatBooks,
  personId: string,
  { id, upToOrder }: { id: string; upToOrder: number },
): void {
  const { chat, seat } = findSide(books, id, personId);
  if (!chat || !seat) return;
  const readUpTo = Math.min(upToOrder, chat.lastOrder);
  if (readUpTo <= seat.readUpTo) return;
  write(books).chatSeats.put({ ...seat, readUpTo });
  tellOfChange(books, chat, personId);
}

/** The past goes for this person alone; what has come since stays. */
export function deletePast(
  books: ChatBooks,
  personId: string,
  { id, upToOrder }: { id: string; upToOrder: number },
): void {
  const { chat, seat } = findSide(books, id, personId);
  if (!chat || !seat) return;
  const deletedUpTo = Math.max(seat.deletedUpTo, Math.min(upToOrder, chat.lastOrder));
  write(books).chatSeats.put({ ...seat, deletedUpTo });
  tellOfChange(books, chat, personId);
}

function tellOfChange(books: ChatBooks, chat: Chat, personId: string): void {
  const conversation = describeConversation(books, chat, personId);
  const totalUnreadCount = countAllUnread(books, personId);
  eventLogsOf(books)
    .find(personId)
    ?.append(
      conversation.lastMessage
        ? { kind: 'conversationChanged', conversation, totalUnreadCount }
        : { kind: 'conversationDeleted', id: conversation.id, totalUnreadCount },
    );
}

/** Without a seat somebody has no part in a conversation, or has none yet. */
function findSide(books: ChatBooks, conversationId: string, personId: string) {
  const chatId = toChatId(conversationId, personId);
  const seat = books.chatSeats.get(`${chatId}/${personId}`);
  return { chat: books.chats.get(chatId), seat: seat?.isGone ? undefined : seat };
}

function countUnread(books: ChatBooks, chat: Chat, seat: ChatSeat): number {
  let count = 0;
  for (
    let order = Math.max(seat.readUpTo, seat.deletedUpTo) + 1;
    order <= chat.lastOrder;
    order++
  ) {
    const message = findMessageAt(books, chat.id, order);
    if (message?.senderId !== seat.personId && message?.content.kind !== 'groupTips') count++;
  }
  return count;
}

const listOwnSeats = ({ chatSeats }: ChatBooks, personId: string): ChatSeat[] =>
  chatSeats.filter((seat) => seat.personId === personId && !seat.isGone);

export function countAllUnread(books: ChatBooks, personId: string): number {
  return listOwnSeats(books, personId).reduce((sum, seat) => {
    const chat = books.chats.get(seat.chatId);
    return chat ? sum + countUnread(books, chat, seat) : sum;
  }, 0);
}

const isAfter = (one: WireConversation, time: number, id: string) => {
  const { time: ownTime = 0 } = one.lastMessage ?? {};
  return ownTime < time || (ownTime === time && one.id > id);
};

/** The newest first. The next page begins after the last one that was seen, whatever has moved since. */
export function listConversations(
  books: ChatBooks,
  personId: string,
  { nextSeq, count }: { nextSeq: string; count: number },
) {
  const [, time = Number.POSITIVE_INFINITY, lastId = ''] = nextSeq.match(/^(\d+)\/(.*)$/) ?? [];
  const rest = listOwnSeats(books, personId)
    .flatMap(({ chatId }) => {
      const chat = books.chats.get(chatId);
      const conversation = chat && describeConversation(books, chat, personId);
      return conversation?.lastMessage ? conversation : [];
    })
    .filter((conversation) => isAfter(conversation, Number(time), lastId))
    .sort((one, other) => (isAfter(one, other.lastMessage?.time ?? 0, other.id) ? 1 : -1));
  const conversations = rest.slice(0, count);
  const last = conversations.at(-1);
  return {
    conversations,
    nextSeq: last ? `${last.lastMessage?.time}/${last.id}` : nextSeq,
    finished: rest.length <= count,
  };
}

export function findConversation(
  books: ChatBooks,
  personId: string,
  conversationId: string,
): WireConversation | undefined {
  const { chat, seat } = findSide(books, conversationId, personId);
  const conversation = chat && seat && describeConversation(books, chat, personId);
  return conversation?.lastMessage && conversation;
}

/** The newest first. */
export function listMessages(
  books: ChatBooks,
  personId: string,
  query: { conversationId: string; beforeOrder: number; count: number },
): WireMessage[] {
  const { chat, seat } = findSide(books, query.conversationId, personId);
  if (!chat || !seat) return [];
  const from = Math.min(query.beforeOrder || Number.POSITIVE_INFINITY, chat.lastOrder + 1);
  const messages = [];
  for (let order = from - 1; order > seat.deletedUpTo && messages.length < query.count; order--) {
    const message = findMessageAt(books, chat.id, order);
    if (message) messages.push(describeMessage(books, message, personId));
  }
  return messages;
}

export function findMessage(
  books: ChatBooks,
  personId: string,
  msgID: string,
): WireMessage | undefined {
  const [chatId = '', order] = msgID.split('#');
  const chat = books.chats.get(chatId);
  const seat = books.chatSeats.get(`${chatId}/${personId}`);
  const message = findMessageAt(books, chatId, Number(order));
  if (!chat || !message || !seat || seat.isGone || message.order <= seat.deletedUpTo) return;
  return describeMessage(books, message, personId);
}

function describeMessage(
  books: ChatBooks,
  { id, order, phoneId, senderId, time, content }: StoredChatMessage,
  readerId: string,
): WireMessage {
  return {
    id: phoneId,
    msgID: id,
    conversationId: toConversationId(id.slice(0, id.lastIndexOf('#')), readerId),
    sender: describeSender(books, senderId),
    time,
    order,
    content: describeContent(books, content),
  };
}

function describeContent(books: ChatBooks, content: StoredContent): MessageContent {
  if (content.kind !== 'groupTips') return content;
  const { kind, type, memberIds, operatorId } = content;
  const members = memberIds.map((id) => describeSender(books, id));
  return {
    kind,
    tips: { type, members, operator: operatorId ? describeSender(books, operatorId) : undefined },
  };
}

function describeConversation(books: ChatBooks, chat: Chat, readerId: string): WireConversation {
  const seat = books.chatSeats.get(`${chat.id}/${readerId}`);
  const isVisible = seat && chat.lastOrder > seat.deletedUpTo;
  const last = isVisible ? findMessageAt(books, chat.id, chat.lastOrder) : undefined;
  const shared = {
    id: toConversationId(chat.id, readerId),
    unreadCount: seat ? countUnread(books, chat, seat) : 0,
    lastMessage: last && describeMessage(books, last, readerId),
  };
  if (chat.group) {
    const post = books.posts.get(chat.group.postId);
    const faceUrl = post?.pictures[0]?.path ?? '';
    const showName = post?.title ?? '';
    return { ...shared, kind: 'groupChat', userId: '', groupId: chat.id, showName, faceUrl };
  }
  const { userId, nickname, faceUrl } = describeSender(books, findPartner(chat.id, readerId));
  return { ...shared, kind: 'chat', userId, groupId: '', showName: nickname, faceUrl };
}

export function describeSender({ people }: ChatBooks, personId: string): ChatSender {
  const person = people.get(personId);
  return {
    userId: imIdOf(personId),
    nickname: person && !person.deactivated ? person.nickname : '已注销用户',
    faceUrl: person?.avatar ?? '',
  };
}

export function describeUsers(books: ChatBooks, userIds: readonly string[]): ChatUser[] {
  return userIds.flatMap((imId) => {
    const person = books.people.get(personIdOf(imId));
    if (!person) return [];
    const attributes = create(UserExtendAttrSchema, { userId: person.id });
    return {
      ...describeSender(books, person.id),
      gender: person.gender,
      xattr: toBase64(toBinary(UserExtendAttrSchema, attributes)),
    };
  });
}

const toBase64 = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64');

export function describeGroup(books: ChatBooks, groupId: string, readerId: string): ChatGroup {
  const { group } = findGroupOf(books, groupId, readerId);
  const entityRef = { choice: { case: 'partnerPartyId' as const, value: group.postId } };
  const attributes = create(GroupExtendAttrSchema, { entityRef });
  return {
    id: groupId,
    name: books.posts.get(group.postId)?.title ?? '',
    ownerUserId: imIdOf(group.ownerId),
    memberCount: listSeats(books, groupId).length,
    isAllMuted: group.isMuted,
    extendAttr: toBase64(toBinary(GroupExtendAttrSchema, attributes)),
  };
}

export function listGroupMembers(
  books: ChatBooks,
  groupId: string,
  readerId: string,
): ChatGroupMember[] {
  const { group } = findGroupOf(books, groupId, readerId);
  return listSeats(books, groupId).map(({ personId }) => ({
    ...describeSender(books, personId),
    role: personId === group.ownerId ? 'owner' : 'member',
  }));
}

/** Groups are open to their members alone. */
function findGroupOf(books: ChatBooks, groupId: string, personId: string) {
  const chat = books.chats.get(groupId);
  if (!chat?.group) throw refuse('GROUP_GONE', '群聊不存在');
  const seat = books.chatSeats.get(`${groupId}/${personId}`);
  if (!seat || seat.isGone) throw refuse('NOT_A_MEMBER', '你已经不在这个群聊里了');
  return { chat, group: chat.group };
}

const refuse = (code: string, message: string) => new ApiError(403, code, message);
