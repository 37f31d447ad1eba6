import { create, toBinary } from '@bufbuild/protobuf';
import type { WireConversation, WireMessage } from '#/platform/chat/chatProtocol';
import type {
  ChatGroup,
  ChatGroupMember,
  ChatSender,
  ChatUser,
  MessageContent,
} from '#/platform/chat/chatTypes';
import { GroupExtendAttrSchema, UserExtendAttrSchema } from '#/proto/gen/im_pb';
import { ApiError } from '../call.ts';
import { pageOf } from '../methods/paging.ts';
import type { ReadonlyDatabase } from '../records.ts';
import type { Upload } from '../world/accounts.ts';
import type { CampaignWorld } from '../world/campaigns.ts';
import {
  type Chat,
  type ChatSeat,
  type ChatWorld,
  type StoredChatMessage,
  type StoredContent,
  toPairId,
} from '../world/chats.ts';
import type { Block } from '../world/follows.ts';
import type { Person } from '../world/people.ts';
import { makeSmallTalk } from '../world/smallTalk.ts';

/* Conversations and messages as each person sees them. */

export type ChatDb = ReadonlyDatabase<
  ChatWorld &
    Pick<CampaignWorld, 'posts'> & { people: Person[]; blocks: Block[]; uploads: Upload[] }
>;

export const imIdOf = (personId: string) => `im-${personId}`;
export const personIdOf = (imId: string) => imId.replace(/^im-/, '');

const isForPair = (chatId: string) => chatId.includes('~');

export const findPartner = (chatId: string, personId: string) =>
  chatId.split('~').find((id) => id !== personId) ?? '';

export function toChatId(conversationId: string, readerId: string): string {
  if (conversationId.startsWith('group_')) return conversationId.slice('group_'.length);
  return toPairId(readerId, otherPersonOf(conversationId));
}

/** The other person of a conversation between two. The id is untrusted: maybe no person has it. */
export const otherPersonOf = (conversationId: string): string =>
  personIdOf(conversationId.replace(/^c2c_/, ''));

export const toConversationId = (chatId: string, readerId: string) =>
  isForPair(chatId) ? `c2c_${imIdOf(findPartner(chatId, readerId))}` : `group_${chatId}`;

export const listSeats = ({ chatSeats }: ChatDb, chatId: string): ChatSeat[] =>
  chatSeats.filter((seat) => seat.chatId === chatId && !seat.isGone);

export function findMessageAt(
  { chatMessages }: ChatDb,
  { id, toldAt = 0, isSmallTalk }: Chat,
  order: number,
): StoredChatMessage | undefined {
  const message =
    chatMessages.get(`${id}#${order}`) ?? (isSmallTalk ? makeSmallTalk(id, order) : undefined);
  return message && message.time < 0 ? { ...message, time: toldAt + message.time } : message;
}

/** `seat` is undefined for people who aren't in the conversation, or not yet. */
export function findSide(db: ChatDb, conversationId: string, personId: string) {
  const chatId = toChatId(conversationId, personId);
  const seat = db.chatSeats.get(`${chatId}/${personId}`);
  return { chat: db.chats.get(chatId), seat: seat?.isGone ? undefined : seat };
}

function countUnread(db: ChatDb, chat: Chat, seat: ChatSeat): number {
  let count = 0;
  for (
    let order = Math.max(seat.readUpTo, seat.deletedUpTo) + 1;
    order <= chat.lastOrder;
    order++
  ) {
    const message = findMessageAt(db, chat, order);
    if (message?.senderId !== seat.personId && message?.content.kind !== 'groupTips') count++;
  }
  return count;
}

export const listOwnSeats = ({ chatSeats }: ChatDb, personId: string): ChatSeat[] =>
  chatSeats.filter((seat) => seat.personId === personId && !seat.isGone);

export function countAllUnread(db: ChatDb, personId: string): number {
  return listOwnSeats(db, personId).reduce((sum, seat) => {
    const chat = db.chats.get(seat.chatId);
    return chat ? sum + countUnread(db, chat, seat) : sum;
  }, 0);
}

/** Newest first. */
export function listConversations(
  db: ChatDb,
  personId: string,
  { nextSeq, count }: { nextSeq: string; count: number },
) {
  const conversations = listOwnSeats(db, personId).flatMap(({ chatId }) => {
    const chat = db.chats.get(chatId);
    const conversation = chat && describeConversation(db, chat, personId);
    return conversation?.lastMessage ? conversation : [];
  });
  const pagination = { cursor: nextSeq === '0' ? '' : nextSeq, limit: count };
  const { page, nextCursor } = pageOf(conversations, pagination, ({ lastMessage }) => [
    -(lastMessage?.time ?? 0),
  ]);
  return { conversations: page, nextSeq: nextCursor, finished: !nextCursor };
}

/** Also finds conversations without any message, as long as the other person exists. */
export function findConversation(
  db: ChatDb,
  personId: string,
  conversationId: string,
): WireConversation | undefined {
  const { chat, seat } = findSide(db, conversationId, personId);
  if (chat && seat) return describeConversation(db, chat, personId);
  const id = toChatId(conversationId, personId);
  if (chat || !db.people.get(findPartner(id, personId))) return undefined;
  return describeConversation(db, { id, lastOrder: 0 }, personId);
}

/** Newest first. */
export function listMessages(
  db: ChatDb,
  personId: string,
  query: { conversationId: string; beforeOrder: number; count: number },
): WireMessage[] {
  const { chat, seat } = findSide(db, query.conversationId, personId);
  if (!chat || !seat) return [];
  const from = Math.min(query.beforeOrder || Number.POSITIVE_INFINITY, chat.lastOrder + 1);
  const messages = [];
  for (let order = from - 1; order > seat.deletedUpTo && messages.length < query.count; order--) {
    const message = findMessageAt(db, chat, order);
    if (message) messages.push(describeMessage(db, message, personId));
  }
  return messages;
}

export function findMessage(db: ChatDb, personId: string, msgID: string): WireMessage | undefined {
  const [chatId = '', order] = msgID.split('#');
  const chat = db.chats.get(chatId);
  const seat = db.chatSeats.get(`${chatId}/${personId}`);
  const message = chat && findMessageAt(db, chat, Number(order));
  if (!message || !seat || seat.isGone || message.order <= seat.deletedUpTo) return undefined;
  return describeMessage(db, message, personId);
}

export function describeMessage(
  db: ChatDb,
  { id, order, phoneId, senderId, time, content }: StoredChatMessage,
  readerId: string,
): WireMessage {
  return {
    // Only the sender's phone knows its own id. Another person could repeat it, or send what no phone can store.
    id: senderId === readerId ? phoneId : id,
    msgID: id,
    conversationId: toConversationId(id.slice(0, id.lastIndexOf('#')), readerId),
    sender: describeSender(db, senderId),
    time,
    order,
    content: describeContent(db, content),
  };
}

function describeContent(db: ChatDb, content: StoredContent): MessageContent {
  if (content.kind !== 'groupTips') return content;
  const { kind, type, memberIds, operatorId } = content;
  const members = memberIds.map((id) => describeSender(db, id));
  return {
    kind,
    tips: { type, members, operator: operatorId ? describeSender(db, operatorId) : undefined },
  };
}

export function describeConversation(db: ChatDb, chat: Chat, readerId: string): WireConversation {
  const seat = db.chatSeats.get(`${chat.id}/${readerId}`);
  const isVisible = seat && chat.lastOrder > seat.deletedUpTo;
  const last = isVisible ? findMessageAt(db, chat, chat.lastOrder) : undefined;
  const shared = {
    id: toConversationId(chat.id, readerId),
    unreadCount: seat ? countUnread(db, chat, seat) : 0,
    lastMessage: last && describeMessage(db, last, readerId),
  };
  if (chat.group) {
    const post = db.posts.get(chat.group.postId);
    const faceUrl = post?.pictures[0]?.path ?? '';
    const showName = post?.title ?? '';
    return { ...shared, kind: 'groupChat', userId: '', groupId: chat.id, showName, faceUrl };
  }
  const { userId, nickname, faceUrl } = describeSender(db, findPartner(chat.id, readerId));
  return { ...shared, kind: 'chat', userId, groupId: '', showName: nickname, faceUrl };
}

export function describeSender({ people }: ChatDb, personId: string): ChatSender {
  const person = people.get(personId);
  return {
    userId: imIdOf(personId),
    nickname: person && !person.deactivated ? person.nickname : '已注销用户',
    faceUrl: person?.avatar ?? '',
  };
}

export function describeUsers(db: ChatDb, userIds: readonly string[]): ChatUser[] {
  return userIds.flatMap((imId) => {
    const person = db.people.get(personIdOf(imId));
    if (!person) return [];
    const attributes = create(UserExtendAttrSchema, { userId: person.id });
    return {
      ...describeSender(db, person.id),
      gender: person.gender,
      xattr: toBase64(toBinary(UserExtendAttrSchema, attributes)),
    };
  });
}

const toBase64 = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64');

export function describeGroup(db: ChatDb, groupId: string, readerId: string): ChatGroup {
  const { group } = findGroupOf(db, groupId, readerId);
  const entityRef = { choice: { case: 'partnerPartyId' as const, value: group.postId } };
  const attributes = create(GroupExtendAttrSchema, { entityRef });
  return {
    id: groupId,
    name: db.posts.get(group.postId)?.title ?? '',
    ownerUserId: imIdOf(group.ownerId),
    memberCount: listSeats(db, groupId).length,
    isAllMuted: group.isMuted,
    extendAttr: toBase64(toBinary(GroupExtendAttrSchema, attributes)),
  };
}

export function listGroupMembers(db: ChatDb, groupId: string, readerId: string): ChatGroupMember[] {
  const { group } = findGroupOf(db, groupId, readerId);
  return listSeats(db, groupId).map(({ personId }) => ({
    ...describeSender(db, personId),
    role: personId === group.ownerId ? 'owner' : 'member',
  }));
}

export function isMemberOf({ chatSeats }: ChatDb, groupId: string, personId: string): boolean {
  const seat = chatSeats.get(`${groupId}/${personId}`);
  return seat !== undefined && !seat.isGone;
}

/** Throws unless the person is a member. */
export function findGroupOf(db: ChatDb, groupId: string, personId: string) {
  const chat = db.chats.get(groupId);
  if (!chat?.group) throw new ApiError(404, 'GROUP_GONE', '群聊不存在');
  if (!isMemberOf(db, groupId, personId)) {
    throw new ApiError(403, 'NOT_A_MEMBER', '你已经不在这个群聊里了');
  }
  return { chat, group: chat.group };
}
