/*
 * Accepts, stores and announces chat messages, and decides who has a seat in a post's group. A
 * phone's message passes a permission check and a content check, then `append` gives it the next
 * order, stores it and notifies the people with seats. Group tips go straight to `append`. A seat
 * holds one person's view of a chat: how far they have read, how far they have deleted and where
 * they came in. Unread totals and conversation descriptions are worked out while an event is
 * built, so the records behind them must be written before the event is sent.
 */
import type { ChatEvent, WireMessage } from '#/platform/chat/chatProtocol';
import type {
  GroupTipsType,
  MessageContent,
  MessageKind,
  OutgoingContent,
} from '#/platform/chat/chatTypes';
import { isBlankText } from '#/platform/chat/isBlankText';
import { maxVoiceSeconds } from '#/platform/chat/readContent';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ApiError } from '../call.ts';
import { eventLogsOf } from '../chat/eventLogs.ts';
import {
  type ChatDb,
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
  otherPersonOf,
  toChatId,
  toConversationId,
} from '../chat/sides.ts';
import type { Database } from '../records.ts';
import {
  type Chat,
  type ChatRoom,
  type ChatWorld,
  groupIdOf,
  newSeat,
  type StoredChatMessage,
  type StoredContent,
} from '../world/chats.ts';
import { type CampaignDb, listPaidTickets } from './campaigns.ts';
import { type ClubDb, isManaging, roleOf } from './clubs.ts';

/*
 * Rules for conversations, messages and groups. Each change goes to the event logs of the people who see it. Between
 * two people, each side has its own id for the conversation.
 */

const maxTextLength = 5000;

/**
 * Added to `ChatDb` where a group needs a new owner, who is looked up among the club's staff.
 */
type StaffDb = Pick<ClubDb, 'clubStaff'>;

/** Write access, for the rules in this file only. */
const writable = (db: ChatDb) => db as ChatDb & Database<ChatWorld>;

export interface SentMessage {
  senderId: string;
  /** The sender's id for the conversation. */
  conversationId: string;
  /** Chosen by the phone. A retry has the same id, so the message is stored once. */
  phoneId: string;
  /** Undefined when a phone leaves it out. */
  content: MessageContent | undefined;
}

/** Idempotent. Returns the message as its sender sees it. */
export function send(db: ChatDb, sent: SentMessage, now: number): WireMessage {
  // The receipt is looked up before any check, so a retry of a stored message succeeds even if the
  // partner has blocked the sender since then. `accept` runs only when no stored message is found.
  const { senderId, conversationId, phoneId } = sent;
  const chatId = toChatId(conversationId, senderId);
  const receipt = db.chatReceipts.get(`${senderId}/${phoneId}`);
  const message =
    (receipt && db.chatMessages.get(receipt.messageId)) ?? accept(db, chatId, sent, now);
  return describeMessage(db, message, senderId);
}

/**
 * Both checks throw before `append` runs. A refused message therefore leaves no receipt, and the
 * phone can try again with the same id.
 */
function accept(db: ChatDb, chatId: string, sent: SentMessage, now: number): StoredChatMessage {
  const { senderId, conversationId, phoneId } = sent;
  checkMayWrite(db, conversationId, senderId);
  return append(db, chatId, { senderId, phoneId, content: readContent(db, sent.content) }, now);
}

/** For people of the sandbox, who write without a phone. */
export function sendWithoutPhone(
  db: ChatDb,
  words: { senderId: string; conversationId: string; content: StoredContent },
  now: number,
): void {
  // Without a phone id no receipt is written, so two equal calls store two messages. The content
  // skips `readContent` and is stored as given.
  const { senderId, conversationId, content } = words;
  checkMayWrite(db, conversationId, senderId);
  append(db, toChatId(conversationId, senderId), { senderId, content }, now);
}

/**
 * The prefix of the id decides which rules apply. Any id without `group_` counts as a conversation
 * between two people, and the partner is read from the id itself.
 */
function checkMayWrite(db: ChatDb, conversationId: string, senderId: string): void {
  if (conversationId.startsWith('group_')) {
    checkMayWriteInGroup(db, toChatId(conversationId, senderId), senderId);
  } else checkMayWriteTo(db, otherPersonOf(conversationId), senderId);
}

function checkMayWriteTo(db: ChatDb, partnerId: string, senderId: string): void {
  if (partnerId === senderId) throw refuse('OWN_ACCOUNT', '不能给自己发消息');
  const partner = db.people.get(partnerId);
  if (!partner || partner.deactivated) throw refuse('USER_GONE', '对方账号不存在或已注销');
  // The key starts with the person who blocks. When ann writes to bob, `bob-ann` is looked up, so
  // a block that ann has set on bob does not stop her here.
  if (db.blocks.get(`${partnerId}-${senderId}`)) {
    throw refuse('BLOCKED', '对方暂时不接收你的消息');
  }
}

/**
 * Only messages written by people come through here. Tips are added by `append` without this
 * check, so they still reach a group that `endGroup` has closed.
 */
function checkMayWriteInGroup(db: ChatDb, groupId: string, senderId: string): void {
  const { group } = findGroupOf(db, groupId, senderId);
  if (group.isMuted) throw refuse('GROUP_ENDED', '群聊已解散，无法发送消息');
}

/** Copies only what others may see: phones add fields of their own. */
function readContent(db: ChatDb, content: MessageContent | undefined): StoredContent {
  switch (content?.kind) {
    case 'txt':
      if (typeof content.text !== 'string' || isBlankText(content.text)) {
        throw refuse('EMPTY', '不能发送空白消息');
      }
      // Length is counted in UTF-16 units: 5000 pass, 5001 are refused, and most emoji count as
      // two or more. The text is stored untrimmed.
      if (content.text.length > maxTextLength) throw refuse('TOO_LONG', '消息太长了');
      return { kind: 'txt', text: content.text };
    case 'image': {
      const { kind, url, width, height } = content;
      checkSizes(width, height);
      return { kind, url: findFile(db, url), width, height };
    }
    case 'audio': {
      const { kind, url, seconds } = content;
      // `isInteger` is false for strings and fractions as well, so 1.5 or a missing length is
      // refused before the range matters.
      if (!Number.isInteger(seconds) || seconds < 1 || seconds > maxVoiceSeconds) {
        throw refuse('BAD_LENGTH', '语音消息只能有1到60秒');
      }
      return { kind, url: findFile(db, url), seconds };
    }
    case 'video': {
      const { kind, url, snapshotUrl, seconds, width, height } = content;
      checkSizes(seconds, width, height);
      // Both the video and its snapshot must be uploaded already. If either is missing, the whole
      // message is refused.
      const media = { url: findFile(db, url), snapshotUrl: findFile(db, snapshotUrl) };
      return { kind, ...media, seconds, width, height };
    }
    default:
      // Has no effect at run time. It makes the type check fail when a new kind of outgoing
      // content has no case above. Missing content also ends up here and is refused.
      content?.kind satisfies Exclude<MessageKind, OutgoingContent['kind']> | undefined;
      throw refuse('UNKNOWN_KIND', '暂不支持发送这种消息');
  }
}

/**
 * `Number.isFinite` doesn't convert its argument, so the string '12', a missing field and NaN are
 * all refused.
 */
function checkSizes(...sizes: unknown[]): void {
  if (!sizes.every(Number.isFinite)) throw refuse('BAD_SIZE', '图片或视频的数据不对');
}

/** Returns the path only: phones may know this server by different hosts. */
function findFile({ uploads }: ChatDb, url: string): string {
  // A full URL is cut down to its path, without query or fragment, and a bare path is used as it
  // is. Both forms of `/objects/ab-1` thus look up the upload `ab-1`. The pattern covers the whole
  // path, so further segments don't match.
  const path = URL.canParse(url) ? new URL(url).pathname : url;
  const [, id = ''] = /^\/objects\/([\w-]+)$/.exec(path) ?? [];
  if (!uploads.get(id)?.isStored) throw refuse('FILE_MISSING', '文件还没有上传成功');
  return path;
}

/**
 * `phoneId` is left out for tips and for people who write without a phone. `append` then uses the
 * message's own id in its place.
 */
interface NewMessage {
  senderId: string;
  phoneId?: string;
  content: StoredContent;
}

/**
 * The one place where messages are stored. It checks no permissions, so callers must do that
 * first. It reads the chat afresh, so a caller may hold an older copy of the record without
 * undoing newer changes to the group.
 */
function append(
  db: ChatDb,
  chatId: string,
  { senderId, phoneId, content }: NewMessage,
  now: number,
): StoredChatMessage {
  const { chats, chatMessages, chatReceipts, chatSeats } = writable(db);
  const known = chats.get(chatId);
  // A chat between two people comes into being with its first message. Its id is made of both
  // person ids joined by `~`, so splitting it gives the two seats to create. Groups already exist
  // by then, through `openGroup`.
  if (!known) for (const id of chatId.split('~')) takeSeat(db, { id: chatId, lastOrder: 0 }, id);
  // Orders count up by one from 1 within a chat. With `lastOrder` 4, the new message gets order 5
  // and an id that ends in `#5`. Spreading `known` keeps the group's data.
  const chat = chats.put({ id: chatId, ...known, lastOrder: (known?.lastOrder ?? 0) + 1 });
  const order = chat.lastOrder;
  const id = `${chatId}#${order}`;
  const lastTime = findMessageAt(db, chat, order - 1)?.time ?? 0;
  // Time never runs backwards within a chat. If the last message has time 1000 and `now` is 900,
  // the new one gets 1000 too.
  const time = Math.max(now, lastTime);
  const message = chatMessages.put({
    id,
    order,
    phoneId: phoneId ?? id,
    senderId,
    time,
    content,
  });
  // Lets `send` recognise a retry. The key has no conversation in it, so a phone id must be unique
  // among all messages of one sender.
  if (phoneId) chatReceipts.put({ id: `${senderId}/${phoneId}`, messageId: id });
  // The sender has read all earlier messages.
  const seat = chatSeats.get(`${chatId}/${senderId}`);
  // Tips carry a sender as well, but that person did not write them, so their read mark stays
  // where it was.
  if (content.kind !== 'groupTips' && seat) chatSeats.put({ ...seat, readUpTo: order });
  // Comes after all writes, so that the unread totals include the new message and the sender's new
  // read mark.
  notifyMembers(db, chatId, (personId) => ({
    kind: 'message',
    message: describeMessage(db, message, personId),
    conversation: describeConversation(db, chat, personId),
    totalUnreadCount: countAllUnread(db, personId),
  }));
  return message;
}

/** New members can read earlier messages, but these don't count as unread. */
function takeSeat(db: ChatDb, { id: chatId, lastOrder }: Chat, personId: string): void {
  // The seat is built anew, and only `deletedUpTo` survives from an earlier one. Someone who left
  // at order 10 and returns at order 15 has `deletedUpTo` 10 and `enteredAfter` 15: messages up to
  // 10 stay deleted for them, and those up to 15 are not unread.
  const seat = newSeat(chatId, personId, lastOrder);
  const { deletedUpTo = 0 } = db.chatSeats.get(seat.id) ?? {};
  writable(db).chatSeats.put({ ...seat, enteredAfter: lastOrder, deletedUpTo });
}

/**
 * `describe` gets the person's id because two people can see the same message and conversation
 * differently.
 */
function notifyMembers(
  db: ChatDb,
  chatId: string,
  describe: (personId: string) => ChatEvent,
): void {
  for (const { personId } of listSeats(db, chatId)) {
    // Describing is slow, so skip people without a log.
    if (eventLogsOf(db).find(personId)) notify(db, personId, describe(personId));
  }
}

/** People who have never connected have no log, and need no events. */
const notify = (db: ChatDb, personId: string, event: ChatEvent): void =>
  eventLogsOf(db).find(personId)?.append(event);

/**
 * The unread total is counted at the time of the call, so callers change or remove the seat first.
 */
const notifyDeletion = (db: ChatDb, chatId: string, personId: string): void =>
  notify(db, personId, {
    kind: 'conversationDeleted',
    id: toConversationId(chatId, personId),
    totalUnreadCount: countAllUnread(db, personId),
  });

/** Makes this device the person's only one. */
export function setDevice(db: ChatDb, personId: string, device: string): void {
  // The record's id is the person's id, so a new device replaces the old one. The same device
  // again causes no write.
  if (db.chatDevices.get(personId)?.device === device) return;
  writable(db).chatDevices.put({ id: personId, device });
}

export const clearDevice = (db: ChatDb, personId: string): void =>
  writable(db).chatDevices.remove(personId);

/** Marks messages as read up to this order. */
export function markRead(
  db: ChatDb,
  personId: string,
  { id, upToOrder }: { id: string; upToOrder: number },
): void {
  const { chat, seat } = findSide(db, id, personId);
  if (!chat || !seat) return;
  // Capped at the last message, or later messages would count as read on arrival. With `lastOrder`
  // 10 and `readUpTo` 7, a request for 99 gives 10, while one for 5 is ignored because the mark
  // only moves forward.
  const readUpTo = Math.min(upToOrder, chat.lastOrder);
  if (readUpTo <= seat.readUpTo) return;
  writable(db).chatSeats.put({ ...seat, readUpTo });
  notifyChange(db, chat, personId);
}

/** Deletes messages up to this order, for this person alone. */
export function deleteHistory(
  db: ChatDb,
  personId: string,
  { id, upToOrder }: { id: string; upToOrder: number },
): void {
  const { chat, seat } = findSide(db, id, personId);
  if (!chat || !seat) return;
  // Stays between the old mark and the last message. With `deletedUpTo` 4 and `lastOrder` 10, a
  // request for 3 gives 4 and one for 50 gives 10.
  const deletedUpTo = Math.max(seat.deletedUpTo, Math.min(upToOrder, chat.lastOrder));
  writable(db).chatSeats.put({ ...seat, deletedUpTo });
  notifyChange(db, chat, personId);
}

/**
 * Call after the change is stored. When no message is left for this person to see, the phone is
 * told that the conversation is deleted, otherwise it gets the new description.
 */
function notifyChange(db: ChatDb, chat: Chat, personId: string): void {
  if (!eventLogsOf(db).find(personId)) return;
  const conversation = describeConversation(db, chat, personId);
  const totalUnreadCount = countAllUnread(db, personId);
  if (!conversation.lastMessage) notifyDeletion(db, chat.id, personId);
  else notify(db, personId, { kind: 'conversationChanged', conversation, totalUnreadCount });
}

/** Call when a person has changed their name or picture. */
export function notifyProfileChange(db: ChatDb, personId: string): void {
  for (const { chatId } of listOwnSeats(db, personId)) {
    const chat = db.chats.get(chatId);
    // The event goes to the partner, whose conversation shows the changed name or picture. Groups
    // are skipped.
    if (chat && !chat.group) notifyChange(db, chat, findPartner(chatId, personId));
  }
}

/** Call when a post has a new title or cover: its group shows them, too. */
export function notifyTitleChange(db: ChatDb, postId: string): void {
  const chat = db.chats.get(groupIdOf(postId));
  if (!chat) return;
  for (const { personId } of listSeats(db, chat.id)) notifyChange(db, chat, personId);
}

/** Does nothing when the post has a group already. */
export function openGroup(
  db: ChatDb,
  { postId, ownerId, memberIds }: { postId: string; ownerId: string; memberIds: string[] },
): void {
  const id = groupIdOf(postId);
  if (db.chats.get(id)) return;
  const group = { postId, ownerId, isMuted: false, bannedIds: [] };
  const chat = writable(db).chats.put({ id, lastOrder: 0, group });
  // The set keeps an owner who is also listed as a member from being seated twice. No events or
  // tips are sent.
  for (const memberId of new Set([ownerId, ...memberIds])) takeSeat(db, chat, memberId);
}

/** Does nothing for a member of the group. */
export function enterGroup(db: ChatDb, groupId: string, personId: string, now: number): void {
  const chat = db.chats.get(groupId);
  if (!chat?.group) throw refuse('GROUP_GONE', '群聊不存在');
  if (isMemberOf(db, groupId, personId)) return;
  if (chat.group.bannedIds.includes(personId))
    throw refuse('BANNED', '你已被移出群聊，无法再次加入');
  // The seat comes first, so `enteredAfter` is the order before the join tip.
  takeSeat(db, chat, personId);
  const members = [describeSender(db, personId)];
  notifyMembers(db, groupId, () => ({ kind: 'membersEntered', groupId, members }));
  addTips(db, groupId, 'join', personId, now);
}

export function leaveGroup(db: ChatDb, groupId: string, personId: string, now: number): void {
  const { chat, group } = findGroupOf(db, groupId, personId);
  if (group.ownerId === personId) throw refuse('OWNER_STAYS', '群主不能退出群聊，可以解散群聊');
  // The seat is given up before the tip is added. With `lastOrder` 10, `deletedUpTo` becomes 10
  // and the tip gets order 11.
  giveUpSeat(db, chat, personId);
  addTips(db, groupId, 'quit', personId, now);
}

/** Removes a person from a post's group when they have no place in it any more. Staff of the club stay. */
export function leaveWithoutPlace(
  db: ChatDb & ClubDb & CampaignDb,
  { campaignId, personId }: { campaignId: string; personId: string },
  now: number,
): void {
  const { id: postId = '', clubId = '' } =
    db.posts.get(db.campaigns.get(campaignId)?.postId ?? '') ?? {};
  const chat = db.chats.get(groupIdOf(postId));
  if (!chat?.group || !isMemberOf(db, chat.id, personId)) return;
  const { ownerId } = chat.group;
  // A post can have several campaigns that share one group. A paid ticket for any of them keeps
  // the person in, even if their place in this campaign is gone.
  const hasPlace = db.campaigns
    .filter((campaign) => campaign.postId === postId)
    .some((campaign) =>
      listPaidTickets(campaign, db).some(({ holderId }) => holderId === personId),
    );
  if (hasPlace || personId === ownerId || isManaging(roleOf(db, clubId, personId))) return;
  giveUpSeat(db, chat, personId, ownerId);
  addTips(db, chat.id, 'quit', personId, now);
}

export function removeFromGroup(
  db: ChatDb,
  groupId: string,
  { ownerId, personId, isBanned }: { ownerId: string; personId: string; isBanned: boolean },
  now: number,
): void {
  const { chat, group } = findOwnGroup(db, groupId, ownerId);
  if (personId === ownerId) throw refuse('OWNER_STAYS', '不能移出自己');
  if (!isMemberOf(db, groupId, personId)) throw refuse('NOT_A_MEMBER', 'TA已经不在群聊里了');
  if (isBanned) {
    const bannedIds = [...group.bannedIds, personId];
    // Only the ban list changes here. `chat` is now an older copy, but the calls below use just
    // its id and `lastOrder`, and `append` reads the record again.
    writable(db).chats.put({ ...chat, group: { ...group, bannedIds } });
  }
  giveUpSeat(db, chat, personId, ownerId);
  addTips(db, groupId, 'kicked', personId, now, ownerId);
}

/** Closes the chat for new messages. The history stays readable. */
export function endGroup(db: ChatDb, groupId: string, ownerId: string): void {
  const { chat, group } = findOwnGroup(db, groupId, ownerId);
  // A second call changes nothing and sends no second event.
  if (group.isMuted) return;
  writable(db).chats.put({ ...chat, group: { ...group, isMuted: true } });
  notifyMembers(db, groupId, () => ({ kind: 'groupMuted', groupId, isMuted: true }));
}

/** For a deleted account, after `forgetPerson`: the club's new founder takes over its groups. Others are deleted. */
export function leaveAllGroups(db: ChatDb & StaffDb, personId: string, now: number): void {
  clearDevice(db, personId);
  for (const { chatId } of listOwnSeats(db, personId)) {
    const chat = db.chats.get(chatId);
    if (!chat?.group) continue;
    // `handOver` runs only for groups this person owns. It must succeed before `leaveGroup`, which
    // refuses the owner. Without a successor the group is removed.
    if (chat.group.ownerId !== personId || handOver(db, chat, chat.group, now)) {
      leaveGroup(db, chatId, personId, now);
    } else removeGroup(db, chatId);
  }
}

/** Returns false if the club has no founder any more. */
function handOver(db: ChatDb & StaffDb, chat: Chat, group: ChatRoom, now: number): boolean {
  const clubId = db.posts.get(group.postId)?.clubId;
  const founder = db.clubStaff.find(
    (one) => one.clubId === clubId && one.role === ClubStuffRole.BOSS,
  );
  if (!founder) return false;
  const { personId: ownerId } = founder;
  // The new owner may have been banned from the group earlier. Without this filter, `enterGroup`
  // would refuse them.
  const bannedIds = group.bannedIds.filter((id) => id !== ownerId);
  writable(db).chats.put({ ...chat, group: { ...group, ownerId, bannedIds } });
  enterGroup(db, chat.id, ownerId, now);
  return true;
}

function removeGroup(db: ChatDb, groupId: string): void {
  // The seats are read before anything is removed, because they are still needed to tell their
  // holders. The events follow the removal, so the unread totals no longer include this group.
  const seats = listSeats(db, groupId);
  writable(db).chats.remove(groupId);
  for (const { id } of seats) writable(db).chatSeats.remove(id);
  for (const { personId } of seats) {
    notify(db, personId, { kind: 'groupGone', groupId });
    notifyDeletion(db, groupId, personId);
  }
}

function addTips(
  db: ChatDb,
  groupId: string,
  type: GroupTipsType,
  personId: string,
  now: number,
  operatorId?: string,
): void {
  const content = { kind: 'groupTips' as const, type, memberIds: [personId], operatorId };
  // The tip is sent in the name of the operator if there is one, otherwise of the person it is
  // about.
  append(db, groupId, { senderId: operatorId ?? personId, content }, now);
}

/** A person who leaves can't read the history any more. */
function giveUpSeat(db: ChatDb, chat: Chat, personId: string, operatorId?: string): void {
  const { chatSeats } = writable(db);
  const member = describeSender(db, personId);
  const operator = operatorId ? describeSender(db, operatorId) : undefined;
  notifyMembers(db, chat.id, () => ({ kind: 'memberExited', groupId: chat.id, member, operator }));
  const seat = chatSeats.get(`${chat.id}/${personId}`);
  // The seat is marked, not removed, so that `takeSeat` can still find `deletedUpTo` if the person
  // returns.
  if (seat) chatSeats.put({ ...seat, isGone: true, deletedUpTo: chat.lastOrder });
  notifyDeletion(db, chat.id, personId);
}

/**
 * Combines the group lookup with the owner check, for actions that only the owner may take.
 */
function findOwnGroup(db: ChatDb, groupId: string, ownerId: string) {
  const found = findGroupOf(db, groupId, ownerId);
  if (found.group.ownerId !== ownerId) throw refuse('NOT_THE_OWNER', '只有群主可以这样做');
  return found;
}

/**
 * Returns the error instead of throwing it. With `throw` at the call, TypeScript knows that the
 * code after it isn't reached and narrows types accordingly.
 */
const refuse = (code: string, message: string) => new ApiError(403, code, message);
