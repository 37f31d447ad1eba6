/*
 * Checks what `ChatStore` holds after pages, events and accepted messages reach it in awkward
 * orders, against an IndexedDB in memory. `write` derives a message's ids, time and text from its
 * order, so an expected cache is just a range of orders. `keep` and `hear` feed the store from its
 * two sides, pages and the event log, and `lastSeq` numbers the log anew for each case.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, it, vi } from 'vitest';
import type { ChatEvent, WireConversation, WireMessage } from '../chatProtocol';
import { ChatStore } from './ChatStore';

const conversationId = 'c2c_friend';

const write = (order: number): WireMessage => ({
  id: `m${order}`,
  msgID: `m${order}`,
  conversationId,
  sender: { userId: 'friend', nickname: '', faceUrl: '' },
  time: order,
  order,
  content: { kind: 'txt', text: String(order) },
});

/** In the order of the service: newest first. */
const writePage = (first: number, last: number): WireMessage[] =>
  Array.from({ length: last - first + 1 }, (_, place) => write(last - place));

let store: ChatStore;
let stores = 0;
let lastSeq = 0;

beforeEach(async () => {
  // The cases share one IndexedDB, so a fresh name gives each of them an empty database.
  store = await ChatStore.open(`kept messages ${++stores}`);
  await store.beginLog('log', 0);
  lastSeq = 0;
});

async function keep(beforeOrder: number, messages: WireMessage[]): Promise<void> {
  // A page whose count differs from the account's is dropped without a word, so the present one
  // goes along.
  const { forgottenCount } = await store.database.readAccount();
  await store.messages.keep(conversationId, beforeOrder, {
    messages,
    isWhole: false,
    forgottenCount,
  });
}

const keepNewest = (messages: WireMessage[]) => keep(Number.POSITIVE_INFINITY, messages);

async function hear(order: number): Promise<void> {
  const message = write(order);
  const conversation = { id: conversationId, lastMessage: message } as WireConversation;
  const event = { kind: 'message' as const, message, conversation, totalUnreadCount: 0 };
  await store.keepEvents('log', [{ seq: ++lastSeq, event }]);
}

/** Each case stores something while 41 to 60 are cached. */
it.each<[string, () => Promise<void>, number[]]>([
  ['the page before', () => keep(41, writePage(21, 40)), [21, 60]],
  [
    'a page further up, whose newer neighbours were forgotten',
    () => keep(31, writePage(11, 30)),
    [41, 60],
  ],
  ['the next event', () => hear(61), [41, 61]],
  ['an event from before', () => hear(12), [41, 60]],
  [
    'the late answer to an old message of its own',
    () => store.pendingMessages.accept(write(12)),
    [41, 60],
  ],
  ['the newest page after a long absence', () => keepNewest(writePage(81, 100)), [81, 100]],
])('keeps messages without a hole: %s', async (_, learn, [first = 0, last = 0]) => {
  const noted = vi.spyOn(console, 'debug').mockImplementation(() => {});
  // The oldest cached order is now 41. A page before 41 joins on, but one before 31 would leave 31
  // to 40 open.
  await keepNewest(writePage(41, 60));
  await learn();
  const { messages } = await store.messages.list(conversationId, Number.POSITIVE_INFINITY, 200);
  expect(messages).toEqual(writePage(first, last));
  // The cache stays at 41 to 60 just in the cases where something is turned away, and those must
  // leave a note. The newest page leaves none: it deletes what is older than its last message, 81,
  // and takes its place.
  const hasLeftOut = first === 41 && last === 60;
  expect(noted.mock.calls.length > 0).toBe(hasLeftOut);
  noted.mockRestore();
});

it.each<[string, unknown]>([
  ['nothing', null],
  ['a message without an id', { kind: 'message', message: { ...write(61), id: undefined } }],
  ['a message without an order', { kind: 'message', message: { ...write(61), order: {} } }],
  ['a conversation without an id', { kind: 'conversationChanged', conversation: {} }],
  ['a deletion of something else', { kind: 'conversationDeleted', id: {} }],
])('gets past an event that cannot be stored: %s', async (_, broken) => {
  const skipped = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const event = { kind: 'message' as const, message: write(62) };
  const frames = [broken, event].map((one, index) => ({ seq: index + 1, event: one as ChatEvent }));
  expect(await store.keepEvents('log', frames)).toEqual([event]);
  expect(skipped).toHaveBeenCalledOnce();
  const { messages } = await store.messages.list(conversationId, Number.POSITIVE_INFINITY, 200);
  expect(messages).toEqual([write(62)]);
  // The account has moved past the broken event, number 1, as well, so that one can't hold up
  // those behind it.
  expect((await store.database.readAccount()).seq).toBe(2);
  skipped.mockRestore();
});

it('takes no event when the phone is at fault, so that the service sends them again', async () => {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Taken before the spy is set: the mock calls the real `put` and would otherwise call itself.
  const { put } = IDBObjectStore.prototype;
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    value,
    key,
  ) {
    // Ends the transaction at the second of three messages, though the event itself is sound.
    if (value.msgID === 'm62') this.transaction.abort();
    return put.call(this, value, key);
  });
  const frames = [61, 62, 63].map((order, place) => {
    const event = { kind: 'message', message: write(order) } as ChatEvent;
    return { seq: place + 1, event };
  });
  await expect(store.keepEvents('log', frames)).rejects.toThrow();
  full.mockRestore();
  expect((await store.database.readAccount()).seq).toBe(0);
  // The same frames all count as new once `put` works again, so 61 can't have stayed behind from
  // the first try.
  expect(await store.keepEvents('log', frames)).toHaveLength(3);
  warned.mockRestore();
});

it('asks again for the past of a group that the user has left and entered again', async () => {
  const { forgottenCount } = await store.database.readAccount();
  const past = { messages: [write(1)], isWhole: true, forgottenCount };
  await store.messages.keep(conversationId, Number.POSITIVE_INFINITY, past);
  const event = { kind: 'conversationDeleted', id: conversationId, totalUnreadCount: 0 } as const;
  await store.keepEvents('log', [{ seq: ++lastSeq, event }]);
  await hear(4);
  const kept = await store.messages.list(conversationId, Number.POSITIVE_INFINITY, 200);
  // The mark of a whole past must go with the conversation. If it stayed, `isWhole` would be true
  // although 2 and 3 aren't cached.
  expect(kept).toMatchObject({ messages: [write(4)], isWhole: false });
});

it('keeps what an event has told while the lists were loading', async () => {
  // Read before the event, as for lists that are already on their way when it comes.
  const { forgottenCount } = await store.database.readAccount();
  await hear(61);
  const listed = { id: conversationId, lastMessage: write(60) } as WireConversation;
  await store.conversations.keep([listed], { nextSeq: '', isFinished: true }, forgottenCount);
  expect((await store.conversations.find(conversationId))?.lastMessage).toEqual(write(61));
  // The event's total of 0 wins over the 5 that was loading.
  expect(await store.conversations.keepTotalUnreadCount(5, forgottenCount)).toBe(0);
});
