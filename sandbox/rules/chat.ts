import type { ChatEvent, WireMessage } from '#/platform/chat/chatProtocol';
import type { GroupTipsType, MessageContent } from '#/platform/chat/chatTypes';
import { isBlankText } from '#/platform/chat/isBlankText';
import { maxVoiceSeconds } from '#/platform/chat/readContent';
import { ApiError } from '../call.ts';
import { eventLogsOf } from '../chat/eventLogs.ts';
import {
  type ChatBooks,
  countAllUnread,
  describeConversation,
  describeMessage,
  describeSender,
  findGroupOf,
  findMessageAt,
  findPartner,
  findSide,
  isMemberOf,
  listOwnSeats,
  listSeats,
  toChatId,
  toConversationId,
} from '../chat/sides.ts';
import type { Database } from '../records.ts';
import {
  type Chat,
  type ChatWorld,
  groupIdOf,
  newSeat,
  type StoredChatMessage,
  type StoredContent,
} from '../world/chats.ts';
import { findOnBoard, type Books as PlaceBooks } from './campaigns.ts';
import { type ClubBooks, isManaging, roleOf } from './clubs.ts';

/*
 * All that can happen to conversations, their messages and groups. Whoever acts is named by id, and
 * everybody sees a conversation from their own side. What changes is told to the people's logs.
 */

const longestText = 5000;

/** The only place where the books are opened for writing. */
const write = (books: ChatBooks) => books as ChatBooks & Database<ChatWorld>;

export interface Letter {
  senderId: string;
  /** As the sender sees it. */
  conversationId: string;
  /** The phone's id: however often it comes, it is one message. */
  phoneId: string;
  /** A phone may leave it out. */
  content: MessageContent | undefined;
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
  checkMayWrite(books, conversationId, senderId);
  return append(
    books,
    chatId,
    { senderId, phoneId, content: readContent(books, letter.content) },
    now,
  );
}

/** For those who write without a phone. */
export function say(
  books: ChatBooks,
  words: { senderId: string; conversationId: string; content: StoredContent },
  now: number,
): void {
  const { senderId, conversationId, content } = words;
  checkMayWrite(books, conversationId, senderId);
  append(books, toChatId(conversationId, senderId), { senderId, content }, now);
}

function checkMayWrite(books: ChatBooks, conversationId: string, senderId: string): void {
  const chatId = toChatId(conversationId, senderId);
  if (conversationId.startsWith('group_')) checkMayWriteInGroup(books, chatId, senderId);
  else checkMayWriteTo(books, findPartner(chatId, senderId), senderId);
}

function checkMayWriteTo(books: ChatBooks, partnerId: string, senderId: string): void {
  if (!partnerId) throw refuse('OWN_ACCOUNT', '不能给自己发消息');
  const partner = books.people.get(partnerId);
  if (!partner || partner.deactivated) throw refuse('USER_GONE', '对方账号不存在或已注销');
  if (books.blocks.get(`${partnerId}-${senderId}`)) {
    throw refuse('BLOCKED', '对方暂时不接收你的消息');
  }
}

function checkMayWriteInGroup(books: ChatBooks, groupId: string, senderId: string): void {
  const { group } = findGroupOf(books, groupId, senderId);
  if (group.isMuted) throw refuse('GROUP_ENDED', '群聊已解散，无法发送消息');
}

/** Keeps what belongs to the message, and nothing of the phone that it comes from. */
function readContent(books: ChatBooks, content: MessageContent | undefined): StoredContent {
  switch (content?.kind) {
    case 'txt':
      if (typeof content.text !== 'string' || isBlankText(content.text)) {
        throw refuse('EMPTY', '不能发送空白消息');
      }
      if (content.text.length > longestText) throw refuse('TOO_LONG', '消息太长了');
      return { kind: 'txt', text: content.text };
    case 'image': {
      const { kind, url, width, height } = content;
      return { kind, url: findFile(books, url), width, height };
    }
    case 'audio': {
      const { kind, url, seconds } = content;
      if (!Number.isInteger(seconds) || seconds < 1 || seconds > maxVoiceSeconds) {
        throw refuse('BAD_LENGTH', '语音消息只能有1到60秒');
      }
      return { kind, url: findFile(books, url), seconds };
    }
    case 'video': {
      const { kind, url, snapshotUrl, seconds, width, height } = content;
      const media = { url: findFile(books, url), snapshotUrl: findFile(books, snapshotUrl) };
      return { kind, ...media, seconds, width, height };
    }
    default:
      throw refuse('UNKNOWN_KIND', '暂不支持发送这种消息');
  }
}

/** Media are kept here, whatever name the phone knows this server by. */
function findFile({ uploads }: ChatBooks, url: string): string {
  const path = URL.canParse(url) ? new URL(url).pathname : url;
  const [, id = ''] = /^\/objects\/([\w-]+)$/.exec(path) ?? [];
  if (!uploads.get(id)?.isStored) throw refuse('FILE_MISSING', '文件还没有上传成功');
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
  if (!known) for (const id of chatId.split('~')) takeSeat(books, { id: chatId, lastOrder: 0 }, id);
  const chat = chats.put({ id: chatId, ...known, lastOrder: (known?.lastOrder ?? 0) + 1 });
  const order = chat.lastOrder;
  const id = `${chatId}#${order}`;
  const lastTime = findMessageAt(books, chat, order - 1)?.time ?? 0;
  const time = Math.max(now, lastTime);
  const message = chatMessages.put({
    id,
    order,
    phoneId: phoneId ?? id,
    senderId,
    time,
    content,
  });
  if (phoneId) chatReceipts.put({ id: `${senderId}/${phoneId}`, messageId: id });
  // Whoever writes has read what stands above.
  const seat = chatSeats.get(`${chatId}/${senderId}`);
  if (content.kind !== 'groupTips' && seat) chatSeats.put({ ...seat, readUpTo: order });
  tellAll(books, chatId, (personId) => ({
    kind: 'message',
    message: describeMessage(books, message, personId),
    conversation: describeConversation(books, chat, personId),
    totalUnreadCount: countAllUnread(books, personId),
  }));
  return message;
}

/** What was said before is there to read, but not as news. */
function takeSeat(books: ChatBooks, { id: chatId, lastOrder }: Chat, personId: string): void {
  const seat = newSeat(chatId, personId, lastOrder);
  const { deletedUpTo = 0 } = books.chatSeats.get(seat.id) ?? {};
  write(books).chatSeats.put({ ...seat, enteredAfter: lastOrder, deletedUpTo });
}

function tellAll(
  books: ChatBooks,
  chatId: string,
  describe: (personId: string) => ChatEvent,
): void {
  for (const { personId } of listSeats(books, chatId)) {
    // A description takes longer than the look whether anybody is there to read it.
    if (eventLogsOf(books).find(personId)) tell(books, personId, describe(personId));
  }
}

/** Those who have never been here have no log, and miss nothing. */
const tell = (books: ChatBooks, personId: string, event: ChatEvent): void =>
  eventLogsOf(books).find(personId)?.append(event);

const tellOfDeletion = (books: ChatBooks, chatId: string, personId: string): void =>
  tell(books, personId, {
    kind: 'conversationDeleted',
    id: toConversationId(chatId, personId),
    totalUnreadCount: countAllUnread(books, personId),
  });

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
  if (!eventLogsOf(books).find(personId)) return;
  const conversation = describeConversation(books, chat, personId);
  const totalUnreadCount = countAllUnread(books, personId);
  if (!conversation.lastMessage) tellOfDeletion(books, chat.id, personId);
  else tell(books, personId, { kind: 'conversationChanged', conversation, totalUnreadCount });
}

/** A person has another name or face. */
export function tellOfNewFace(books: ChatBooks, personId: string): void {
  for (const { chatId } of listOwnSeats(books, personId)) {
    const chat = books.chats.get(chatId);
    if (chat && !chat.group) tellOfChange(books, chat, findPartner(chatId, personId));
  }
}

/** A campaign has another title or cover, and so has its group. */
export function tellOfNewTitle(books: ChatBooks, postId: string): void {
  const chat = books.chats.get(groupIdOf(postId));
  if (!chat) return;
  for (const { personId } of listSeats(books, chat.id)) tellOfChange(books, chat, personId);
}

/** A group comes into being with those who are in it from the start. */
export function openGroup(
  books: ChatBooks,
  { postId, ownerId, memberIds }: { postId: string; ownerId: string; memberIds: string[] },
): void {
  const id = groupIdOf(postId);
  if (books.chats.get(id)) return;
  const group = { postId, ownerId, isMuted: false, bannedIds: [] };
  const chat = write(books).chats.put({ id, lastOrder: 0, group });
  for (const memberId of new Set([ownerId, ...memberIds])) takeSeat(books, chat, memberId);
}

/** Whoever is in it already stays as they are. */
export function enterGroup(books: ChatBooks, groupId: string, personId: string, now: number): void {
  const chat = books.chats.get(groupId);
  if (!chat?.group) throw refuse('GROUP_GONE', '群聊不存在');
  if (isMemberOf(books, groupId, personId)) return;
  if (chat.group.bannedIds.includes(personId))
    throw refuse('BANNED', '你已被移出群聊，无法再次加入');
  takeSeat(books, chat, personId);
  const members = [describeSender(books, personId)];
  tellAll(books, groupId, () => ({ kind: 'membersEntered', groupId, members }));
  addTips(books, groupId, 'join', personId, now);
}

export function leaveGroup(books: ChatBooks, groupId: string, personId: string, now: number): void {
  const { chat, group } = findGroupOf(books, groupId, personId);
  if (group.ownerId === personId) throw refuse('OWNER_STAYS', '群主不能退出群聊，可以解散群聊');
  giveUpSeat(books, chat, personId);
  addTips(books, groupId, 'quit', personId, now);
}

/** Whoever has given up or lost their last place in a campaign leaves its group, too. Its staff stay. */
export function leaveWithoutPlace(
  books: ChatBooks & ClubBooks & PlaceBooks,
  { campaignId, personId }: { campaignId: string; personId: string },
  now: number,
): void {
  const { id: postId = '', clubId = '' } =
    books.posts.get(books.campaigns.get(campaignId)?.postId ?? '') ?? {};
  const chat = books.chats.get(groupIdOf(postId));
  if (!chat?.group || !isMemberOf(books, chat.id, personId)) return;
  const { ownerId } = chat.group;
  const hasPlace = books.campaigns
    .filter((campaign) => campaign.postId === postId)
    .some((campaign) => findOnBoard(campaign, books).some(({ holderId }) => holderId === personId));
  if (hasPlace || personId === ownerId || isManaging(roleOf(books, clubId, personId))) return;
  giveUpSeat(books, chat, personId, ownerId);
  addTips(books, chat.id, 'quit', personId, now);
}

export function removeFromGroup(
  books: ChatBooks,
  groupId: string,
  { ownerId, personId, isBanned }: { ownerId: string; personId: string; isBanned: boolean },
  now: number,
): void {
  const { chat, group } = findOwnGroup(books, groupId, ownerId);
  if (personId === ownerId) throw refuse('OWNER_STAYS', '不能移出自己');
  if (!isMemberOf(books, groupId, personId)) throw refuse('NOT_A_MEMBER', 'TA已经不在群聊里了');
  if (isBanned) {
    const bannedIds = [...group.bannedIds, personId];
    write(books).chats.put({ ...chat, group: { ...group, bannedIds } });
  }
  giveUpSeat(books, chat, personId, ownerId);
  addTips(books, groupId, 'kicked', personId, now, ownerId);
}

/** Nobody writes there any more, but everybody can still read. */
export function endGroup(books: ChatBooks, groupId: string, ownerId: string): void {
  const { chat, group } = findOwnGroup(books, groupId, ownerId);
  if (group.isMuted) return;
  write(books).chats.put({ ...chat, group: { ...group, isMuted: true } });
  tellAll(books, groupId, () => ({ kind: 'groupMuted', groupId, isMuted: true }));
}

/** The account of the person has ended: their groups go with them. */
export function forgetInChats(books: ChatBooks, personId: string, now: number): void {
  leaveDevice(books, personId);
  for (const { chatId } of listOwnSeats(books, personId)) {
    const { group } = books.chats.get(chatId) ?? {};
    if (group?.ownerId === personId) removeGroup(books, chatId);
    else if (group) leaveGroup(books, chatId, personId, now);
  }
}

function removeGroup(books: ChatBooks, groupId: string): void {
  const seats = listSeats(books, groupId);
  write(books).chats.remove(groupId);
  for (const { id } of seats) write(books).chatSeats.remove(id);
  for (const { personId } of seats) {
    tell(books, personId, { kind: 'groupGone', groupId });
    tellOfDeletion(books, groupId, personId);
  }
}

function addTips(
  books: ChatBooks,
  groupId: string,
  type: GroupTipsType,
  personId: string,
  now: number,
  operatorId?: string,
): void {
  const content = { kind: 'groupTips' as const, type, memberIds: [personId], operatorId };
  append(books, groupId, { senderId: operatorId ?? personId, content }, now);
}

/** With the seat goes what the person could read. */
function giveUpSeat(books: ChatBooks, chat: Chat, personId: string, operatorId?: string): void {
  const { chatSeats } = write(books);
  const member = describeSender(books, personId);
  const operator = operatorId ? describeSender(books, operatorId) : undefined;
  tellAll(books, chat.id, () => ({ kind: 'memberExited', groupId: chat.id, member, operator }));
  const seat = chatSeats.get(`${chat.id}/${personId}`);
  if (seat) chatSeats.put({ ...seat, isGone: true, deletedUpTo: chat.lastOrder });
  tellOfDeletion(books, chat.id, personId);
}

function findOwnGroup(books: ChatBooks, groupId: string, ownerId: string) {
  const found = findGroupOf(books, groupId, ownerId);
  if (found.group.ownerId !== ownerId) throw refuse('NOT_THE_OWNER', '只有群主可以这样做');
  return found;
}

const refuse = (code: string, message: string) => new ApiError(403, code, message);
