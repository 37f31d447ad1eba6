import type { GroupTipsType, MessageContent } from '#/platform/chat/chatTypes';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { seededRandom } from '../random.ts';
import type { CampaignWorld } from './campaigns.ts';
import type { ClubWorld } from './clubs.ts';
import { OrderStatus, type OrderWorld } from './orders.ts';
import type { Person } from './people.ts';
import { smallTalkLength } from './smallTalk.ts';
import { type FindPerson, readLine } from './talkLines.ts';
import { groupTalks, pairTalks, type Talk } from './talks.ts';
import { hours } from './time.ts';

/** A conversation, with one record for all its members. */
export interface Chat {
  /** Both people's ids, or the group's. */
  id: string;
  /** The order of the last message. */
  lastOrder: number;
  /** Messages of the initial world have times relative to this one. */
  toldAt?: number;
  /** The first messages aren't stored: `makeSmallTalk` creates them. */
  isSmallTalk?: boolean;
  /** Only for groups. */
  group?: ChatRoom;
}

export interface ChatRoom {
  postId: string;
  ownerId: string;
  /** True if the chat is closed. The history stays readable. */
  isMuted: boolean;
  /** People who were removed for good. */
  bannedIds: string[];
}

/** A person's membership in a conversation. */
export interface ChatSeat {
  /** `<chat>/<person>` */
  id: string;
  chatId: string;
  personId: string;
  /** The person has left or was removed. */
  isGone: boolean;
  /** The order of the last message before the person joined. */
  enteredAfter: number;
  readUpTo: number;
  /** Messages up to this order are deleted for this person. */
  deletedUpTo: number;
}

/** Paths of files on this server, and ids instead of people's names. */
export type StoredContent =
  | Exclude<MessageContent, { kind: 'groupTips' }>
  | { kind: 'groupTips'; type: GroupTipsType; memberIds: string[]; operatorId?: string };

export interface StoredChatMessage {
  /** `<chat>#<order>` */
  id: string;
  order: number;
  /** The id that the phone has chosen. */
  phoneId: string;
  senderId: string;
  /** Negative times are relative to the chat's `toldAt`. */
  time: number;
  content: StoredContent;
}

export interface ChatWorld {
  chats: Chat[];
  chatSeats: ChatSeat[];
  chatMessages: StoredChatMessage[];
  /** The id is `<sender>/<the phone's id>`, and leads a retry to the stored message. */
  chatReceipts: { id: string; messageId: string }[];
  /** The id is the person's. People can be logged in on one device only. */
  chatDevices: { id: string; device: string }[];
}

const minutes = (count: number) => hours(count / 60);

/** The same for both people. */
export const toPairId = (one: string, other: string) => [one, other].sort().join('~');

/** Each party has a chat group. */
export const groupIdOf = (postId: string) => `party-${postId}`;

export const newSeat = (chatId: string, personId: string, readUpTo: number): ChatSeat => ({
  id: `${chatId}/${personId}`,
  chatId,
  personId,
  isGone: false,
  enteredAfter: 0,
  readUpTo,
  deletedUpTo: 0,
});

/** The conversations of the initial world. */
export function createChats(
  people: readonly Person[],
  clubs: ClubWorld,
  campaigns: CampaignWorld,
  orders: OrderWorld,
  now: number,
): ChatWorld {
  const ids = new Map(people.map(({ nickname, id }) => [nickname, id]));
  const find: FindPerson = (name) => {
    const id = ids.get(name);
    if (!id) throw new Error(`Nobody in the world is called ${name}`);
    return id;
  };

  const pairs = pairTalks.map((talk) => {
    const [one, other] = talk.pair.map(find) as [string, string];
    const chat = { id: toPairId(one, other), toldAt: now };
    return recall(chat, [one, other], talk, find);
  });

  const groups = groupTalks.map((talk) => {
    const memberIds = listMembers(talk.postId, clubs, campaigns, orders);
    const [ownerId = ''] = memberIds;
    const wellKnown = people.filter(({ cellphone }) => cellphone.startsWith('1380000000'));
    const speakers = memberIds.filter((id) => !wellKnown.some((person) => person.id === id));
    const others = people.filter(({ id }) => !memberIds.includes(id)).reverse();
    const parts: Record<string, string | undefined> = {
      领队: ownerId,
      ...Object.fromEntries(
        ['甲', '乙', '丙', '丁'].map((name, index) => [
          name,
          speakers.filter((id) => id !== ownerId)[index],
        ]),
      ),
      路人: others[0]?.id,
      过客: others[1]?.id,
    };
    const group = { postId: talk.postId, ownerId, isMuted: talk.hasEnded ?? false, bannedIds: [] };
    const chat = { id: groupIdOf(talk.postId), toldAt: now, group };
    return recall(chat, memberIds, talk, (name) => parts[name] ?? find(name));
  });

  const all = [...pairs, ...groups, startSmallTalk(find, now)];
  return {
    chats: all.map(({ chat }) => chat),
    chatSeats: all.flatMap(({ seats }) => seats),
    chatMessages: all.flatMap(({ messages }) => messages),
    chatReceipts: [],
    chatDevices: [],
  };
}

/** The organiser first, then participants who have paid. */
function listMembers(
  postId: string,
  { clubStaff }: ClubWorld,
  { posts, campaigns }: CampaignWorld,
  { orders, tickets }: OrderWorld,
): string[] {
  const post = posts.find(({ id }) => id === postId);
  const boss = clubStaff.find(
    ({ clubId, role }) => clubId === post?.clubId && role === ClubStuffRole.BOSS,
  );
  if (!boss) throw new Error(`Nobody organises ${postId}`);
  const campaignIds = campaigns.filter((one) => one.postId === postId).map(({ id }) => id);
  const paidIds = orders
    .filter((order) => campaignIds.includes(order.campaignId))
    .filter(({ status, isWaiting }) => status === OrderStatus.Paid && !isWaiting)
    .map(({ id }) => id);
  const guests = tickets.filter(({ orderId }) => paidIds.includes(orderId));
  return [...new Set([boss.personId, ...guests.map(({ holderId }) => holderId)])];
}

function recall(
  chat: Omit<Chat, 'lastOrder'>,
  memberIds: readonly string[],
  { ago, unread = {}, lines }: Talk,
  find: FindPerson,
) {
  const random = seededRandom(`talk ${chat.id}`);
  const messages: StoredChatMessage[] = [];
  let time = -minutes(ago);
  // Only the time of the last message is known, so start with it.
  for (const line of lines.trim().split('\n').reverse()) {
    if (!line) time -= hours(random.between(3, 20));
    else {
      messages.unshift({ id: '', order: 0, phoneId: '', time, ...readLine(line, find) });
      time -= minutes(random.between(0.2, 1.8));
    }
  }
  const lastOrder = messages.length;
  const unreadCounts = new Map(
    Object.entries(unread).map(([name, count]) => [find(name), count] as const),
  );
  return {
    chat: { ...chat, lastOrder },
    seats: memberIds.map((personId) =>
      newSeat(chat.id, personId, lastOrder - (unreadCounts.get(personId) ?? 0)),
    ),
    messages: messages.map((message, index) => {
      const id = `${chat.id}#${index + 1}`;
      return { ...message, id, phoneId: id, order: index + 1 };
    }),
  };
}

/** A very long conversation. Few tests open it, so its messages are created on demand. */
function startSmallTalk(find: FindPerson, now: number) {
  const pair = [find('陈屿'), find('周野')] as const;
  const id = toPairId(...pair);
  return {
    chat: { id, lastOrder: smallTalkLength, toldAt: now, isSmallTalk: true },
    seats: pair.map((personId) => newSeat(id, personId, smallTalkLength)),
    messages: [],
  };
}
