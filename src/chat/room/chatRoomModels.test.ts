/*
 * Tests the message list, the room and the voice queue against SampleChat, which stands in for the
 * chat service. A test fills the chat, opens a model, and then changes the chat or calls its
 * listeners as the service would. The expected lists have the newest message first. Lists are
 * disposed after each test, while rooms and voice queues are disposed by the tests that make them.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { chatCode } from '#/platform/chat/chatClient';
import type { ChatGroup, ChatMessage, OutgoingContent } from '#/platform/chat/chatTypes';
import { sharedPlayer } from '#/platform/player/sharedPlayer';
import { getToastState } from '#/widgets/toast/toasts';
import { ChatMessageListModel } from './ChatMessageListModel';
import { ChatRoomViewModel } from './ChatRoomViewModel';
import { buildMessage, me, registerSampleChat, SampleChat } from './samples';
import { VoiceQueue } from './VoiceQueue';

const conversationId = 'c2c_tim_friend';
const write = (order: number, fields: Partial<ChatMessage> = {}) =>
  buildMessage({ id: `m${order}`, order, ...fields });
/**
 * Newest first, as the service delivers them: writeMany(3) has the orders 3, 2, 1.
 */
const writeMany = (count: number) =>
  Array.from({ length: count }, (_, place) => write(count - place));

let chat: SampleChat;
// Takes a function, because each test assigns its own chat later.
registerSampleChat(() => chat);

const models: ChatMessageListModel[] = [];

async function open(firstMessages?: OutgoingContent[]): Promise<ChatMessageListModel> {
  const list = new ChatMessageListModel(conversationId, firstMessages);
  models.push(list);
  list.onStart();
  list.setInFront(true);
  await vi.waitFor(() => expect(list.isBusy).toBe(false));
  // Also shows that a list disposed earlier in the same test has removed its listener.
  expect(chat.listeners.size).toBe(1);
  return list;
}

const listOrders = ({ viewState }: ChatMessageListModel) =>
  viewState.data?.items.map(({ order }) => order) ?? [];

const listTexts = ({ viewState }: ChatMessageListModel) =>
  viewState.data?.items.map(({ content }) => (content.kind === 'txt' ? content.text : ''));

afterEach(() => {
  // The splice empties the array, so the next test starts without old models. A list that a test
  // has disposed itself is disposed here again.
  for (const model of models.splice(0)) model.dispose();
});

it('loads older messages page by page, and retries a failed page', async () => {
  chat = new SampleChat(writeMany(45));
  const list = await open();
  expect(listOrders(list)).toHaveLength(20);

  // Not reset by the test, so the next loads rely on the failure being used up by this one.
  chat.failure = { code: chatCode.unreachable, description: 'no line' };
  await list.loadNextPage();
  expect(list.viewState.data).toMatchObject({ loadFailed: true });

  await list.loadNextPage();
  await list.loadNextPage();
  // A first page of 20, then 20 and 5 after the failure make all 45.
  expect(listOrders(list)).toEqual(writeMany(45).map(({ order }) => order));
  expect(list.hasMore).toBe(false);
});

// Both cases share one course: the first load fails, a message is sent meanwhile, history stays
// out of reach, and then the line comes back in one of two ways.
it.each<[string, (list: ChatMessageListModel) => unknown]>([
  ['the connection is back', () => [...chat.listeners][0]?.connectionChanged?.(true)],
  ['a retry succeeds', (list) => list.loadNextPage()],
])('shows a new message at once, and the older ones when %s', async (_, goOn) => {
  chat = new SampleChat(writeMany(30));
  // Kept so that the service can be made to work again further down.
  const { listMessages } = chat.client;
  let fail = () => {};
  // The request stays open until the test calls fail, so the message is sent while the first load
  // is still running.
  chat.client.listMessages = () =>
    new Promise((resolve) => {
      fail = () => resolve({ code: chatCode.unreachable, description: 'no line' });
    });
  const list = new ChatMessageListModel(conversationId);
  models.push(list);
  list.onStart();
  await list.send({ kind: 'txt', text: '在路上了' });
  expect(listTexts(list)).toEqual(['在路上了']);
  fail();
  await vi.waitFor(() => expect(list.isBusy).toBe(false));
  expect(listTexts(list)).toEqual(['在路上了']);

  // Only messages that wait to be sent are on the phone.
  chat.client.listMessages = async (_conversationId, _beforeMsgID, needsHistory) => ({
    code: needsHistory ? chatCode.unreachable : chatCode.success,
    description: '',
    data: { messages: chat.messages.slice(0, 1), hasMore: true },
  });
  await list.refresh();
  // Without history there is no older page to show, so the list must keep the sent message and
  // report the failure.
  await list.loadNextPage();
  expect(list.viewState.data).toMatchObject({ loadFailed: true });
  expect(listTexts(list)).toEqual(['在路上了']);

  chat.client.listMessages = listMessages;
  goOn(list);
  await vi.waitFor(() => expect(listOrders(list)).toHaveLength(20));
  await list.loadNextPage();
  // The sent message has order 0 but stands first. With the 30 older ones that makes 31, spread
  // over two pages.
  expect(listOrders(list)).toEqual([0, ...writeMany(30).map(({ order }) => order)]);
});

it('shows a message once that arrives while the list is loading', async () => {
  chat = new SampleChat(writeMany(3));
  const list = new ChatMessageListModel(conversationId);
  models.push(list);
  list.onStart();
  await vi.waitFor(() => expect(chat.listeners.size).toBe(1));
  // Comes after the listener is registered but before the test has seen the load finish. The
  // second tell below repeats the same id on the finished list.
  chat.tell(write(4));
  await vi.waitFor(() => expect(list.isBusy).toBe(false));
  chat.tell(write(4));
  expect(listOrders(list)).toEqual([4, 3, 2, 1]);
});

it('keeps older messages on the screen when all lists are outdated', async () => {
  chat = new SampleChat(writeMany(60));
  const list = await open();
  await list.loadNextPage();
  chat.messages = writeMany(90);
  for (const listener of chat.listeners) listener.listsOutdated?.();
  await vi.waitFor(() => expect(listOrders(list)[0]).toBe(90));
  // Two pages showed 60 to 21. The newest page of 90 messages is only 90 to 71, so 70 to 61 must
  // be filled in as well to leave no gap: 90 to 21 are 70 messages.
  expect(listOrders(list)).toEqual(Array.from({ length: 70 }, (_, place) => 90 - place));
  await list.loadNextPage();
  // The next page continues below 21 and ends at 1, so the refresh hasn't lost the place for older
  // messages.
  expect(listOrders(list).at(-1)).toBe(1);
});

it('shows messages once that late events tell after their page', async () => {
  chat = new SampleChat(writeMany(60));
  const list = await open();
  // After the first page, 60 is already shown, while 30 and 1 belong to pages that come later.
  // Neither case may give a second copy.
  for (const order of [1, 30, 60]) {
    for (const listener of chat.listeners) listener.messagesReceived?.([write(order)]);
  }
  while (list.hasMore) await list.loadNextPage();
  expect(listOrders(list)).toEqual(Array.from({ length: 60 }, (_, place) => 60 - place));
});

it('marks new messages as read only while the chat is in front', async () => {
  chat = new SampleChat(writeMany(1));
  const list = await open();
  // On a new phone, only the second one knows the messages.
  await vi.waitFor(() => expect(chat.reads).toBe(2));
  list.setInFront(false);
  // Arrives while the chat is hidden. The third read is due once the chat is in front again.
  chat.tell(write(2));
  list.setInFront(true);
  await vi.waitFor(() => expect(chat.reads).toBe(3));
  chat.tell(write(3));
  await vi.waitFor(() => expect(chat.reads).toBe(4));
  // A message of another conversation must not enter this list.
  chat.tell(write(1, { id: 'elsewhere', conversationId: 'c2c_tim_other' }));
  expect(listOrders(list)).toEqual([3, 2, 1]);
});

it('sends the message that it was opened with, once', async () => {
  chat = new SampleChat(writeMany(1));
  const firstMessages = ['这条路线不错', '一起去？'].map((text) => ({
    kind: 'txt' as const,
    text,
  }));
  const first = await open(firstMessages);
  // One message was there, and two were sent on opening.
  await vi.waitFor(() => expect(chat.messages).toHaveLength(3));
  first.dispose();
  // The same array is passed again, as when the page is opened a second time. The texts must not
  // be sent twice.
  const again = await open(firstMessages);
  await vi.waitFor(() =>
    expect(listTexts(again)).toEqual(['一起去？', '这条路线不错', '明天几点集合？']),
  );
});

it('says why a message was refused', async () => {
  chat = new SampleChat(writeMany(1));
  const list = await open();
  await list.send({ kind: 'txt', text: '在吗？' });
  // Has the id of the sent message and the same order as the older one, yet must replace the sent
  // one in its place at the front.
  const refused = { ...(chat.messages[0] as ChatMessage), status: 'failed' as const, order: 1 };
  const refusal = { code: 80001, description: '对方暂时不接收你的消息' };
  for (const listener of chat.listeners) listener.messageChanged?.(refused, refusal);
  expect(getToastState().toast?.text).toBe('对方暂时不接收你的消息, code: 80001');
  expect(list.viewState.data?.items.map(({ status }) => status)).toEqual(['failed', 'delivered']);
});

it('is read-only when the group ends while its facts are loading', async () => {
  chat = new SampleChat(writeMany(1));
  let answer = (_group: ChatGroup) => {};
  chat.client.getGroup = () =>
    new Promise((resolve) => {
      // Lets the test decide when the group answer arrives, so that an event can come first.
      answer = (data) => resolve({ code: 0, description: '', data });
    });
  const room = new ChatRoomViewModel('group_g1', '');
  room.onStart();
  // The list has one listener. The second shows that the room listens too.
  await vi.waitFor(() => expect(chat.listeners.size).toBeGreaterThan(1));
  for (const listener of chat.listeners) listener.groupMuted?.('g1', true);
  expect(room.isDismissed).toBe(true);
  // This answer is older than the event, so its false must not open the chat again.
  answer({ isAllMuted: false } as ChatGroup);
  // Lets the waiting promise steps of loadFacts finish before the check.
  await new Promise((resolve) => setTimeout(resolve));
  expect(room.isDismissed).toBe(true);
  // After a long absence, the event that opens the group again may be missing.
  for (const listener of chat.listeners) listener.listsOutdated?.();
  // Checked without waiting: the event value is dropped at once, and the group loaded before says
  // false. The new group request is still open.
  expect(room.isDismissed).toBe(false);
  room.dispose();
});

it('plays the next unheard voice message', async () => {
  const say = (order: number, fields: Partial<ChatMessage> = {}) =>
    write(order, { content: { kind: 'audio', url: `voice ${order}`, seconds: 3 }, ...fields });
  // From m1 on, the queue must pass over m2 (text), m3 (noted as heard) and m4 (an own message),
  // and play m5.
  chat = new SampleChat([say(5), say(4, { sender: me }), say(3), write(2), say(1)]);
  chat.notes.set('m3', JSON.stringify({ hasListened: true }));
  const list = await open();
  const voices = new VoiceQueue(list);
  const player = playBySilentPlayer();
  voices.onStart();

  // A new object with the id m1, which is enough because the queue compares ids.
  voices.play(say(1));
  expect(player.url).toBe('voice 1');
  player.end();
  // The notes are read asynchronously, so the next sound starts a little later.
  await vi.waitFor(() => expect(player.url).toBe('voice 5'));
  expect(voices.playingId).toBe('m5');
  player.end();
  // Needs no waiting, since playNext stops the finished message before its first await. Nothing is
  // newer than m5, so the queue stays silent.
  expect(voices.playingId).toBe('');
  await vi.waitFor(() => expect(chat.notes.get('m5')).toBe('{"hasListened":true}'));
  voices.dispose();
});

/** Replaces the player, since Node can't play sounds. The test calls `end` to finish a sound. */
function playBySilentPlayer() {
  // The spies share this object: setSource fills it, release empties the url, and holds compares
  // with it.
  const player = { url: '', status: 'idle', end: () => {} };
  vi.spyOn(sharedPlayer, 'setSource').mockImplementation(({ url }) => {
    Object.assign(player, { url, status: 'playing' });
  });
  vi.spyOn(sharedPlayer, 'holds').mockImplementation((url) => url === player.url);
  vi.spyOn(sharedPlayer, 'play').mockResolvedValue();
  vi.spyOn(sharedPlayer, 'release').mockImplementation(() => {
    player.url = '';
  });
  vi.spyOn(sharedPlayer, 'getState').mockImplementation(
    () => ({ status: player.status, position: 0, duration: 3 }) as never,
  );
  vi.spyOn(sharedPlayer, 'subscribe').mockImplementation((listener) => {
    // Until the queue subscribes, end does nothing. The spies must therefore be in place before
    // voices.onStart.
    player.end = () => {
      player.status = 'complete';
      listener();
    };
    return () => {};
  });
  return player;
}
