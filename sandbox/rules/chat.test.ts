/*
 * Tests the chat rules directly on collections in memory, without a server. Before each test,
 * `openDb` builds the same small world: ann owns the group of a hike with ben and cat, dan is
 * outside it, and ben has blocked cat. The tests act through the functions of `chat`, then compare
 * what each side can read. With `follow` they also check which events reach a person, so it has to
 * be called before the action in question.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import type { ChatEvent } from '#/platform/chat/chatProtocol';
import type { MessageContent } from '#/platform/chat/chatTypes';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { eventLogsOf } from '../chat/eventLogs.ts';
import { findConversation, imIdOf, listConversations, listMessages } from '../chat/sides.ts';
import { Collection, type StoredRecord } from '../records.ts';
import type { Upload } from '../world/accounts.ts';
import type { Post } from '../world/campaigns.ts';
import type { Chat, ChatSeat, ChatWorld, StoredChatMessage } from '../world/chats.ts';
import type { ClubStaff } from '../world/clubs.ts';
import { type Block, newBlock } from '../world/follows.ts';
import { newPerson } from '../world/people.ts';
import * as chat from './chat.ts';

const now = Date.UTC(2025, 4, 1);
/**
 * `openGroup` gets only the id of the post, so this has to match the id that it makes for the post
 * `hike`.
 */
const group = 'party-hike';

/**
 * The write function does nothing, so changes stay in memory and end with the test.
 */
const hold = <T extends StoredRecord>(records: T[] = []) => new Collection(records, () => {});

function openDb() {
  const people = ['ann', 'ben', 'cat', 'dan'].map((id) => ({ ...newPerson(id, id), nickname: id }));
  const db = {
    people: hold([...people, { ...newPerson('gone', ''), deactivated: true }]),
    blocks: hold<Block>([newBlock('ben', 'cat', now)]),
    posts: hold([
      { id: 'hike', clubId: 'club', title: '龙井徒步', pictures: [] } as unknown as Post,
    ]),
    clubStaff: hold<ClubStaff>(),
    uploads: hold<Upload>(),
    chats: hold<Chat>(),
    chatSeats: hold<ChatSeat>(),
    chatMessages: hold<StoredChatMessage>(),
    chatReceipts: hold<ChatWorld['chatReceipts'][number]>(),
    chatDevices: hold<ChatWorld['chatDevices'][number]>(),
  };
  chat.openGroup(db, { postId: 'hike', ownerId: 'ann', memberIds: ['ben', 'cat'] });
  return db;
}

let db: ReturnType<typeof openDb>;
beforeEach(() => {
  db = openDb();
});

/**
 * A conversation of two is named after the other person: what ann finds under `to('ben')`, ben
 * finds under `to('ann')`.
 */
const to = (personId: string) => `c2c_${imIdOf(personId)}`;
const toGroup = `group_${group}`;

let count = 0;
/**
 * Each call without a `phoneId` gets a new one and a later time, so it counts as a new message.
 * Passing the same `phoneId` again imitates a retry. The counter goes on across tests, which is
 * harmless because each has its own database.
 */
function write(senderId: string, conversationId: string, text: string, phoneId = `${++count}`) {
  const content: MessageContent = { kind: 'txt', text };
  return chat.send(db, { senderId, conversationId, phoneId, content }, now + count);
}

const unreadOf = (personId: string, id: string) => findConversation(db, personId, id)?.unreadCount;

/** Returns a function that lists the person's events from now on. */
function follow(personId: string): () => ChatEvent['kind'][] {
  const log = eventLogsOf(db).open(personId);
  // Keeps the position at the time of the call. The returned function lists everything after it,
  // and repeated calls start from the same position.
  const { lastSeq } = log;
  return () => log.listAfter(lastSeq).map(({ event }) => event.kind);
}

// The zero-width space has its own case because `trim` does not remove it, unlike the space and
// line break in the case before.
test.each<[string, string, string, string, string]>([
  ['whom the other one has blocked', 'cat', to('ben'), '你好', 'BLOCKED'],
  ['to somebody who has left', 'ann', to('gone'), '你好', 'USER_GONE'],
  ['to oneself', 'ann', to('ann'), '你好', 'OWN_ACCOUNT'],
  ['from outside a group', 'dan', toGroup, '你好', 'NOT_A_MEMBER'],
  ['to a group that never was', 'ann', 'group_party-x', '你好', 'GROUP_GONE'],
  ['without a word', 'ann', to('ben'), ' \n', 'EMPTY'],
  ['of an invisible character', 'ann', to('ben'), '\u200b', 'EMPTY'],
])('a message %s is refused', (_, senderId, conversationId, text, code) => {
  expect(() => write(senderId, conversationId, text)).toThrow(expect.objectContaining({ code }));
  // A refused message must not leave a record behind.
  expect(db.chatMessages.all()).toHaveLength(0);
});

test('a retry after a block gets the first answer again', () => {
  const sent = write('ann', to('dan'), '早', 'early');
  db.blocks.put(newBlock('dan', 'ann', now));
  // The `phoneId` is the same, so this is a retry of a message that was accepted before the block.
  // The phone may have missed the first answer and must not see an error now. The next message has
  // a new `phoneId` and meets the block.
  expect(write('ann', to('dan'), '早', 'early')).toEqual(sent);
  expect(() => write('ann', to('dan'), '在吗')).toThrow();
});

test('a message contains only uploaded files, and no local fields of the phone', () => {
  db.uploads.put({ id: 'photo', isStored: true } as Upload);
  const send = (url: string) => {
    const content = { kind: 'image', url, localUri: 'blob:1', width: 4, height: 3 } as const;
    // The address doubles as `phoneId`, so each address is sent as a new message and not taken for
    // a retry.
    const sent = { senderId: 'ann', conversationId: to('ben'), phoneId: url, content };
    return chat.send(db, sent, now).content;
  };
  // The host is dropped and only the path is kept. `localUri` means something only on the phone
  // that sent it, so it must be gone.
  expect(send('http://localhost:1/objects/photo')).toEqual({
    kind: 'image',
    url: '/objects/photo',
    width: 4,
    height: 3,
  });
  // The first address looks like an object, but no such upload exists. The second one is not the
  // path of an object at all.
  expect(() => send('http://elsewhere/objects/other')).toThrow();
  expect(() => send('https://elsewhere/track.gif')).toThrow();
});

// 0 and 61 lie outside the allowed length, 2.5 is not a whole number, and '9' is text. The upload
// exists, so only the length can be the reason for the refusal.
test.each([0, 61, 2.5, '9'])('a voice message of %j seconds is refused', (seconds) => {
  db.uploads.put({ id: 'voice', isStored: true } as Upload);
  const content = { kind: 'audio', url: '/objects/voice', seconds } as MessageContent;
  const sent = { senderId: 'ann', conversationId: to('ben'), phoneId: 'voice', content };
  expect(() => chat.send(db, sent, now)).toThrow(expect.objectContaining({ code: 'BAD_LENGTH' }));
});

describe('unread messages', () => {
  beforeEach(() => {
    for (const text of ['一', '二', '三']) write('ann', to('ben'), text);
  });

  test('are counted for each reader, after the last read one', () => {
    expect([unreadOf('ben', to('ann')), unreadOf('ann', to('ben'))]).toEqual([3, 0]);
    chat.markRead(db, 'ben', { id: to('ann'), upToOrder: 2 });
    // A late report of an older position must not move the mark back: one of the three messages
    // stays unread, not two.
    chat.markRead(db, 'ben', { id: to('ann'), upToOrder: 1 });
    expect(unreadOf('ben', to('ann'))).toBe(1);
  });

  test('count as read after a reply, and after the history is deleted', () => {
    write('ben', to('ann'), '好');
    expect(unreadOf('ben', to('ann'))).toBe(0);
    write('ann', to('ben'), '四');
    const tell = follow('ben');
    // The three messages, the reply and '四' make five, so this deletes all that ben has seen so
    // far.
    chat.deleteHistory(db, 'ben', { id: to('ann'), upToOrder: 5 });
    expect(tell()).toEqual(['conversationDeleted']);
    const all = { nextSeq: '0', count: 100 };
    expect(listConversations(db, 'ben', all)).toMatchObject({ conversations: [] });
    // Deleting is one-sided: ann keeps the conversation.
    expect(findConversation(db, 'ann', to('ben'))).toBeDefined();
    write('ann', to('ben'), '五');
    const query = { conversationId: to('ann'), beforeOrder: 0, count: 20 };
    // A new message brings the conversation back for ben, but without the deleted part. For ann,
    // all six messages are still there.
    expect(listMessages(db, 'ben', query)).toMatchObject([{ content: { text: '五' } }]);
    expect(listMessages(db, 'ann', { ...query, conversationId: to('ben') })).toHaveLength(6);
  });
});

test('a new name, picture or title is sent to the people who see it', () => {
  write('ann', to('ben'), '早');
  write('ann', toGroup, '早');
  const tell = follow('ben');
  db.people.put({ ...newPerson('ann', 'ann'), nickname: '安安' });
  // `put` only stores the new name. Nobody hears of it until this call.
  chat.notifyProfileChange(db, 'ann');
  chat.notifyTitleChange(db, 'hike');
  expect(tell()).toEqual(['conversationChanged', 'conversationChanged']);
  expect(findConversation(db, 'ben', to('ann'))?.showName).toBe('安安');
});

describe('a group', () => {
  test('tells all members who has joined, and shows the new member the history', () => {
    write('ann', toGroup, '七点集合');
    const [tellOwner, tellNewcomer] = [follow('ann'), follow('dan')];
    chat.enterGroup(db, group, 'dan', now);
    // Entering twice has no further effect: the events below appear once.
    chat.enterGroup(db, group, 'dan', now);
    expect(tellOwner()).toEqual(['membersEntered', 'message']);
    expect(tellNewcomer()).toEqual(['membersEntered', 'message']);
    expect(unreadOf('dan', toGroup)).toBe(0);
    const query = { conversationId: toGroup, beforeOrder: 0, count: 20 };
    // The new member sees the text from before and the notice about joining, yet neither counts as
    // unread.
    expect(listMessages(db, 'dan', query)).toHaveLength(2);
  });

  test('can be joined again by removed members, but not by banned ones', () => {
    write('ann', toGroup, '七点集合');
    const tell = follow('ben');
    const remove = (personId: string, isBanned: boolean) =>
      chat.removeFromGroup(db, group, { ownerId: 'ann', personId, isBanned }, now);
    remove('ben', false);
    remove('cat', true);
    // ben hears of his own removal, but not of the later one of cat, because he is no longer a
    // member by then.
    expect(tell()).toEqual(['memberExited', 'conversationDeleted']);
    expect(() => write('ben', toGroup, '喂')).toThrow();
    expect(findConversation(db, 'ben', toGroup)).toBeUndefined();
    chat.enterGroup(db, group, 'ben', now);
    // Only the ban differs between the two removals, so it alone keeps cat out.
    expect(() => chat.enterGroup(db, group, 'cat', now)).toThrow();
  });

  test('stays readable after its end, but nobody can write', () => {
    write('ben', toGroup, '谢谢大家');
    const tell = follow('ben');
    chat.endGroup(db, group, 'ann');
    expect(tell()).toEqual(['groupMuted']);
    // Even the owner can't write any more, while the conversation stays in the list of ben.
    expect(() => write('ann', toGroup, '喂')).toThrow();
    expect(findConversation(db, 'ben', toGroup)).toBeDefined();
  });

  test('is deleted with the account of its owner, and so is its conversation', () => {
    write('ben', toGroup, '谢谢大家');
    const tell = follow('ben');
    // The club has no staff in this world, so nobody can take over the group of ann.
    chat.leaveAllGroups(db, 'ann', now);
    expect(tell()).toEqual(['groupGone', 'conversationDeleted']);
    expect(findConversation(db, 'ben', toGroup)).toBeUndefined();
  });

  test('goes on under the new founder of the club when its owner deletes the account', () => {
    write('cat', toGroup, '明天见');
    // `club` is the club of the post `hike`, which makes ben the successor for this group.
    db.clubStaff.put({ id: '1', clubId: 'club', personId: 'ben', role: ClubStuffRole.BOSS });
    chat.leaveAllGroups(db, 'ann', now);
    expect(findConversation(db, 'ben', toGroup)).toBeDefined();
    // Only an owner may end a group, so success here shows that ben has become the owner.
    expect(() => chat.endGroup(db, group, 'ben')).not.toThrow();
  });

  // The table is built before `beforeEach` has set `db`. The arrow functions put off reading it
  // until the test runs. ben is a member of the group, so the refusal is about ownership and not
  // about membership.
  test.each<[string, () => void]>([
    ['end it', () => chat.endGroup(db, group, 'ben')],
    [
      'remove others',
      () =>
        chat.removeFromGroup(db, group, { ownerId: 'ben', personId: 'cat', isBanned: false }, now),
    ],
  ])('allows only its owner to %s', (_, act) => {
    expect(act).toThrow(expect.objectContaining({ code: 'NOT_THE_OWNER' }));
  });
});
