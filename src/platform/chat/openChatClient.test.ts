/*
 * Exercises the chat client end to end: real clients talk over HTTP and WebSocket to a sandbox
 * service, and keep their data in an in-memory IndexedDB. A test opens "phones" for its users,
 * drives one through a ChatClient and lets the other write and query the service directly, so both
 * ends can be compared. A proxy between client and service can be cut or silenced to imitate a bad
 * network. Since sending goes on in the background, tests poll the texts that a listener collects
 * instead of awaiting a call. The service and the databases are shared, so each test uses phone
 * numbers of its own.
 */
import 'fake-indexeddb/auto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { forceCloseDatabase } from 'fake-indexeddb';
import { deleteDB, openDB } from 'idb';
import { afterEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { AuthService } from '#/proto/gen/peltra/auth_pb';
import { openTestPhone } from '../../../sandbox/chat/testPhone';
import { openTestProxy } from '../../../sandbox/chat/testProxy';
import { startSandbox } from '../../../sandbox/server';
import { clientOf } from '../../../sandbox/testClient';
import { provideSandbox } from '../../../sandbox/testSandbox';
import type { ChatClient, ChatListener } from './chatClient';
import { chatCode } from './chatCodes';
import type { ChatMessage } from './chatTypes';
import { openChatClient } from './openChatClient';

/** Node has no canvas. */
vi.mock('../media/pictures', () => ({
  // The added words leave a trace in the file: "a view" becomes "a view, redrawn". The offline
  // test downloads the picture and so sees that it was redrawn before the upload.
  redrawPicture: async (file: File) => new File([await file.text(), ', redrawn'], file.name),
}));

const sandbox = provideSandbox();
const clients: ChatClient[] = [];

afterEach(() => {
  // One test fakes the interval timers, and others replace `add`, `crypto.subtle`,
  // `indexedDB.open` or `fetch`. Without these resets, the changes would leak into the next test.
  vi.useRealTimers();
  vi.restoreAllMocks();
  // `splice(0)` empties the list while it returns the clients, so none is carried into the next
  // test. Some tests have already disposed theirs, so `dispose` must bear a second call.
  for (const client of clients.splice(0)) client.dispose();
});

/** All clients share the databases of one browser, as tabs do. */
function openClient(url = sandbox.url) {
  // The names of the calls are appended to this URL, so it must end with a slash. The cast is
  // needed because the class from `ws` has other types than the browser's WebSocket.
  const client = openChatClient({ appId: 1, url: `${url}/im/`, webSocket: WebSocket as never });
  clients.push(client);
  return client;
}

/** Writes the events of a client as short texts. */
function hear(client: ChatClient): string[] {
  // The returned array stays live: the listener goes on adding to it, so tests can poll it, look
  // at its last entry, or empty it to wait for something new.
  const heard: string[] = [];
  // Writes the event's name and then each argument as JSON: `connectionChanged(true)` becomes
  // "connectionChanged true", and an event without arguments is just its name.
  const note =
    (name: keyof ChatListener) =>
    (...told: unknown[]) =>
      void heard.push([name, ...told.map((one) => JSON.stringify(one))].join(' '));
  client.addListener({
    messagesReceived: (messages) => heard.push(...messages.map(toText)),
    // The status tells the two message events apart: "ours" was received, "ours delivered" was
    // sent from this client and accepted.
    messageChanged: (message) => void heard.push(`${toText(message)} ${message.status}`),
    listsOutdated: note('listsOutdated'),
    connectionChanged: note('connectionChanged'),
    kickedOffline: note('kickedOffline'),
    userSignatureExpired: note('userSignatureExpired'),
    conversationsDeleted: note('conversationsDeleted'),
    totalUnreadCountChanged: note('totalUnreadCountChanged'),
  });
  return heard;
}

/**
 * Asks for the content only, so it also takes the service's messages, which have no status.
 */
const toText = ({ content }: Pick<ChatMessage, 'content'>) =>
  content.kind === 'txt' ? content.text : content.kind;

/**
 * Reads the first page only, newest first. An answer without data gives an empty list, just like
 * an empty conversation.
 */
async function listTexts(client: ChatClient, conversationId: string): Promise<string[]> {
  const { data } = await client.listMessages(conversationId, '');
  return (data?.messages ?? []).map((one) => `${toText(one)} ${one.status}`);
}

/**
 * A database belongs to a user if its name contains the user's id. `flatMap` filters and also
 * removes the undefined names from the type.
 */
const listStores = async (userId: string): Promise<string[]> =>
  (await indexedDB.databases()).flatMap(({ name }) => (name?.includes(userId) ? name : []));

/** All unencrypted bytes of the database. */
async function readClearText(userId: string): Promise<string> {
  const [name = ''] = await listStores(userId);
  // Without a version number, the database opens as it is and no upgrade starts. It is closed
  // again below, because an open connection would block a later deletion.
  const database = await openDB(name);
  const rows = await Promise.all(
    [...database.objectStoreNames].map((name) => database.getAll(name)),
  );
  database.close();
  // JSON would write a byte array as a list of numbers, in which a search for words finds nothing.
  // Decoding it first makes text visible that was stored as plain bytes.
  return JSON.stringify(rows, (_, value) =>
    value instanceof Uint8Array ? new TextDecoder().decode(value) : value,
  );
}

const text = (words: string) => ({ kind: 'txt' as const, text: words });

/**
 * `numbers(2, 'ours')` gives "ours 0" and "ours 1". The running number makes a lost, doubled or
 * misplaced message show up in a comparison.
 */
const numbers = (count: number, name: string) =>
  Array.from({ length: count }, (_, index) => `${name} ${index}`);

test('a thousand messages each way arrive once and in order over an unstable connection', async () => {
  const other = await openTestPhone(sandbox.url, '19900000002');
  const { proof } = await openTestPhone(sandbox.url, '19900000001');
  const line = await openTestProxy(sandbox.url);
  // Only this client goes through the proxy. The other phone talks to the sandbox directly, so the
  // cuts don't disturb its writing.
  const client = openClient(line.url);
  const received: string[] = [];
  const accepted: string[] = [];
  const tooLate: string[] = [];
  client.addListener({
    messagesReceived: (messages) => received.push(...messages.map(toText)),
    messageChanged: (message) => accepted.push(toText(message)),
  });
  await client.logIn(proof.userId, proof.signature);
  const conversationId = `c2c_${other.userId}`;
  await client.listMessages(conversationId, '');
  // Runs for as long as messages are written and accepted, and is stopped before the history is
  // read.
  const cutting = setInterval(line.cut, 300);

  const ours = numbers(1000, 'ours');
  const theirs = numbers(1000, 'theirs');
  const writeOurs = async () => {
    for (const words of ours) {
      // Settles when the message is stored, not when it is sent. Waiting for it fixes the order in
      // which the thousand messages are queued.
      await client.sendMessages(conversationId, [text(words)]);
      // "sending" must not come after "delivered".
      if (accepted.at(-1) === words) tooLate.push(words);
    }
  };
  const writeTheirs = async () => {
    for (const words of theirs) await other.write(words, `c2c_${proof.userId}`, words);
  };
  await Promise.all([writeOurs(), writeTheirs()]);
  // The sum of 2000 only tells when to stop waiting. A duplicate could stand in for a lost
  // message, so the exact lists are compared afterwards.
  await expect.poll(() => accepted.length + received.length, { timeout: 60_000 }).toBe(2000);
  clearInterval(cutting);
  expect(accepted).toEqual(ours);
  expect(tooLate).toEqual([]);
  expect(received).toEqual(theirs);

  const kept: string[] = [];
  // The empty cursor asks for the newest page, and the last `msgID` of a page is the cursor for
  // the next one. An answer without data ends the loop.
  for (let last = '', hasMore = true; hasMore; ) {
    const { data } = await client.listMessages(conversationId, last);
    kept.push(...(data?.messages ?? []).map(toText));
    last = data?.messages.at(-1)?.msgID ?? '';
    hasMore = data?.hasMore ?? false;
  }
  // The other side has its own id for the same conversation, made from this user's id. The count
  // is above 2000, so that one answer can hold everything.
  const query = { conversationId: `c2c_${proof.userId}`, beforeOrder: 0, count: 5000 };
  const { data: atTheService = [] } = await other.ask('listMessages', query);
  expect(kept).toEqual(atTheService.map(toText));
  // Pages run from new to old, so the list is reversed before it is compared with the order of
  // writing.
  expect(kept.filter((words) => words.startsWith('ours')).reverse()).toEqual(ours);
  line.close();
}, 90_000);

/** Private tabs of Safari do this. */
function refuseBlobs(): void {
  // Taken before the spy replaces it, so that the replacement can still call the real method.
  const { add } = IDBObjectStore.prototype;
  vi.spyOn(IDBObjectStore.prototype, 'add').mockImplementation(function (
    this: IDBObjectStore,
    value,
    key,
  ) {
    // Only rows with a Blob as their file are refused. Everything else is stored as usual.
    if (!(value.files?.url instanceof Blob)) return add.call(this, value, key);
    // The abort also undoes what the same transaction wrote before. The client has to store the
    // message in another way, since the test still expects the picture to arrive.
    this.transaction.abort();
    throw new DOMException('no Blob can be stored', 'DataCloneError');
  });
}

test.each([
  { tab: 'a tab', prepare: () => {}, writer: '19900000011', reader: '19900000012' },
  { tab: 'a private tab', prepare: refuseBlobs, writer: '19900000014', reader: '19900000015' },
])(
  'messages written offline in $tab are sent after the next start, with their files',
  async ({ prepare, writer, reader }) => {
    prepare();
    const other = await openTestPhone(sandbox.url, reader);
    const { proof } = await openTestPhone(sandbox.url, writer);
    const conversationId = `c2c_${other.userId}`;
    // Nothing is expected to listen at this address, so every connection fails, as it does without
    // a network.
    const inTunnel = openClient('http://127.0.0.1:9');
    // The log-in fails, but it has opened the local database, and that is all that `sendMessages`
    // needs.
    expect(await inTunnel.logIn(proof.userId, proof.signature)).toMatchObject({
      code: chatCode.unreachable,
    });
    await inTunnel.sendMessages(conversationId, [text('周六去爬山吗？')]);
    const file = new File(['a view'], 'view.png', { type: 'image/png' });
    await inTunnel.sendMessages(conversationId, [
      { kind: 'image', file, width: 3, height: 2 },
      text('山顶'),
    ]);
    // Newest first. The picture is "uploading" because its file has to reach the service before
    // the message can.
    const waiting = ['山顶 sending', 'image uploading', '周六去爬山吗？ sending'];
    expect(await listTexts(inTunnel, conversationId)).toEqual(waiting);
    const { data: page } = await inTunnel.listMessages(conversationId, '');
    // The client couldn't ask for older messages, so it must not claim that the history ends here.
    expect(page?.hasMore).toBe(true);
    expect((await inTunnel.listMessages(conversationId, '', true)).data).toBeUndefined();
    inTunnel.dispose();
    // The conversation's id is stored in readable form. Finding it proves that the search works,
    // which gives the next check its meaning.
    expect(await readClearText(proof.userId)).toMatch(new RegExp(conversationId));
    expect(await readClearText(proof.userId)).not.toMatch(/周六/);

    const client = openClient();
    await client.openStore(proof.userId);
    const heard = hear(client);
    await client.logIn(proof.userId, proof.signature);
    // Messages of a conversation are sent one after the other, so once the last one is delivered,
    // the two before it are settled, too.
    await expect.poll(() => heard).toContain('山顶 delivered');
    const query = { conversationId: `c2c_${proof.userId}`, beforeOrder: 0, count: 9 };
    // The answer is newest first: `words` is the last text, `image` the picture, and `rest` holds
    // the first text.
    const { data: [words, image, ...rest] = [] } = await other.ask('listMessages', query);
    expect([words, ...rest].map((one) => one && toText(one))).toEqual(['山顶', '周六去爬山吗？']);
    const url = image?.content.kind === 'image' ? image.content.url : '';
    expect(await (await fetch(url)).text()).toBe('a view, redrawn');
  },
);

test('a message that waits is shown at once, also when the service never answers', async () => {
  const { proof } = await openTestPhone(sandbox.url, '19900000016');
  const line = await openTestProxy(sandbox.url);
  line.setSilent(true);
  const client = openClient(line.url);
  // The log-in below never settles and isn't awaited, so the database must be opened separately
  // before a message can be stored.
  await client.openStore(proof.userId);
  void client.logIn(proof.userId, proof.signature);
  await client.sendMessages('c2c_im-u1002', [text('路上了')]);
  expect(await listTexts(client, 'c2c_im-u1002')).toEqual(['路上了 sending']);
  line.close();
});

test('without cryptography, stores no readable text, and the next start deletes the database', async () => {
  const { proof } = await openTestPhone(sandbox.url, '19900000013');
  // Browsers leave `crypto.subtle` undefined on pages without a secure context. The mock stays in
  // place for the second client, too.
  vi.spyOn(crypto, 'subtle', 'get').mockReturnValue(undefined as never);
  const conversationId = 'c2c_im-u1002';
  const client = openClient();
  await client.logIn(proof.userId, proof.signature);
  await client.sendMessages(conversationId, [text('周六去爬山吗？')]);
  await expect.poll(() => listTexts(client, conversationId)).toEqual(['周六去爬山吗？ delivered']);
  expect(await readClearText(proof.userId)).toMatch(new RegExp(conversationId));
  expect(await readClearText(proof.userId)).not.toMatch(/周六/);
  const stores = await listStores(proof.userId);
  client.dispose();

  const nextPage = openClient();
  await nextPage.openStore(proof.userId);
  // One database remains, but under another name than before: the old one was deleted and a new
  // one created.
  await expect.poll(() => listStores(proof.userId)).toHaveLength(1);
  expect(await listStores(proof.userId)).not.toEqual(stores);
});

test('a message fails only after a refusal, and keeps its place until it is sent again', async () => {
  const other = await openTestPhone(sandbox.url, '19900000022');
  const { proof } = await openTestPhone(sandbox.url, '19900000021');
  const client = openClient();
  const heard = hear(client);
  await client.logIn(proof.userId, proof.signature);
  const conversationId = `c2c_${other.userId}`;
  await client.sendMessages(conversationId, [text('one')]);
  // Longer than the service accepts, which makes it refuse the message.
  const tooLong = 'x'.repeat(6000);
  const { data: refused } = await client.sendMessages(conversationId, [text(tooLong)]);
  await client.sendMessages(conversationId, [text('three')]);
  await expect.poll(() => heard).toContain('three delivered');
  const list = ['three delivered', `${tooLong} failed`, 'one delivered'];
  expect(await listTexts(client, conversationId)).toEqual(list);

  // Forgets the first refusal. Otherwise the poll below would match it at once, before the second
  // attempt has ended.
  heard.length = 0;
  await client.resendMessage(refused?.[0]?.id ?? '');
  await expect.poll(() => heard).toContain(`${tooLong} failed`);
  // Resending moves the message to the end of the conversation, so it now stands before "three" in
  // the list, although it was refused again.
  expect((await listTexts(client, conversationId))[0]).toBe(`${tooLong} failed`);
});

test('a first message is in the list at once, and stays there when it is refused', async () => {
  const { proof } = await openTestPhone(sandbox.url, '19900000025');
  const client = openClient();
  const heard = hear(client);
  await client.logIn(proof.userId, proof.signature);
  const conversationId = `c2c_${(await openTestPhone(sandbox.url, '19900000026')).userId}`;
  const listChats = async () => {
    const { data } = await client.listConversations('0');
    return data?.conversations.map(({ lastMessage }) => lastMessage?.status);
  };
  expect(await listChats()).toEqual([]);
  // There is no such conversation yet. Having asked for it must not keep the first message from
  // putting it in the list.
  await client.getConversation(conversationId);
  await client.sendMessages(conversationId, [text('x'.repeat(6000))]);
  // Only the length is checked, because the refusal may already have changed the status from
  // "sending" to "failed".
  expect(await listChats()).toHaveLength(1);
  await expect.poll(() => heard.at(-1)).toMatch(/ failed$/);
  expect(await listChats()).toEqual(['failed']);
  await client.deleteConversation(conversationId);
  expect(await listChats()).toEqual([]);
});

test('the next user neither reads nor sends messages of the last one', async () => {
  const other = await openTestPhone(sandbox.url, '19900000032');
  const [first, second] = await Promise.all([
    openTestPhone(sandbox.url, '19900000031'),
    openTestPhone(sandbox.url, '19900000033'),
  ]);
  const line = await openTestProxy(sandbox.url);
  const client = openClient(line.url);
  const conversationId = `c2c_${other.userId}`;
  await client.logIn(first.userId, first.proof.signature);
  await other.write('secret', `c2c_${first.userId}`, 'secret');
  await expect.poll(() => listTexts(client, conversationId)).toEqual(['secret delivered']);
  await client.setLocalCustomData('secret', 'heard');
  line.setSilent(true);
  await client.sendMessages(conversationId, [text('left waiting')]);
  // Not awaited: the proxy is silent, so the question is still open when the user changes. It must
  // then settle with "not logged in" instead of an answer for the wrong user.
  const lateAnswer = client.findMessage('unknown');

  line.setSilent(false);
  const heard = hear(client);
  await client.logIn(second.userId, second.proof.signature);
  expect(client.userId).toBe(second.userId);
  expect(await lateAnswer).toMatchObject({ code: chatCode.notLoggedIn });
  expect(await listTexts(client, conversationId)).toEqual([]);
  expect((await client.listConversations('0')).data?.conversations).toEqual([]);
  expect(await client.getLocalCustomData('secret')).toBe('');
  await client.sendMessages(conversationId, [text('from the second')]);
  await expect.poll(() => heard).toContain('from the second delivered');

  await client.logOut();
  expect(client.userId).toBe('');
  expect(await client.getTotalUnreadCount()).toMatchObject({ code: chatCode.notLoggedIn });
  // With the proxy gone, the first user's log-in can't reach the service. What is listed
  // afterwards comes from the phone alone: the unsent message is still there, while "secret" and
  // its note are gone.
  line.close();
  expect(await client.logIn(first.userId, first.proof.signature)).toMatchObject({
    code: chatCode.unreachable,
  });
  expect(await listTexts(client, conversationId)).toEqual(['left waiting sending']);
  expect(await client.getLocalCustomData('secret')).toBe('');
});

test('each tab reports each event once, and a message sent by both counts once', async () => {
  const other = await openTestPhone(sandbox.url, '19900000042');
  const { proof } = await openTestPhone(sandbox.url, '19900000041');
  const conversationId = `c2c_${other.userId}`;
  // Leaves an unsent message in the shared database, which both tabs find when they start. It must
  // still be sent only once.
  const inTunnel = openClient('http://127.0.0.1:9');
  await inTunnel.logIn(proof.userId, proof.signature);
  await inTunnel.sendMessages(conversationId, [text('from the tunnel')]);
  inTunnel.dispose();

  const tabs = [openClient(), openClient()];
  const heard = tabs.map(hear);
  await Promise.all(tabs.map((tab) => tab.logIn(proof.userId, proof.signature)));
  for (const told of heard) await expect.poll(() => told).toContain('connectionChanged true');
  await Promise.all(
    numbers(20, 'theirs').map((words) => other.write(words, `c2c_${proof.userId}`, words)),
  );
  await tabs[0]?.sendMessages(conversationId, [text('ours')]);
  await expect.poll(() => heard[1]).toContain('ours');
  await expect.poll(() => heard[0]).toContain('ours delivered');
  for (const told of heard) {
    const theirs = told.filter((words) => words.startsWith('theirs'));
    // The twenty messages are written at the same time, so their order isn't fixed, and both lists
    // are sorted before the comparison.
    expect(theirs.sort()).toEqual(numbers(20, 'theirs').sort());
    // The sending tab hears "ours delivered" and the other one "ours", so each has exactly one
    // entry.
    expect(told.filter((words) => words.startsWith('ours'))).toHaveLength(1);
  }
  const query = { conversationId: `c2c_${proof.userId}`, beforeOrder: 0, count: 50 };
  const { data: atTheService = [] } = await other.ask('listMessages', query);
  // 1 message from the tunnel, 20 from the other person and 1 from the first tab.
  expect(atTheService).toHaveLength(22);
  expect(
    atTheService.filter(({ content }) => 'text' in content && content.text === 'ours'),
  ).toHaveLength(1);
});

test('a dead connection is closed within seconds and opened again', async () => {
  // Must come before the client is opened, so that its intervals are fake ones. Timeouts and the
  // network keep running in real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const { proof } = await openTestPhone(sandbox.url, '19900000051');
  const other = await openTestPhone(sandbox.url, '19900000052');
  const line = await openTestProxy(sandbox.url);
  const client = openClient(line.url);
  const heard = hear(client);
  await client.logIn(proof.userId, proof.signature);
  await expect.poll(() => heard).toContain('connectionChanged true');
  line.setSilent(true);
  await other.write('missed', `c2c_${proof.userId}`, 'missed');
  // Lets six seconds of intervals pass at once while the proxy is silent, so that the client
  // notices the missing answers.
  vi.advanceTimersByTime(6000);
  await expect.poll(() => heard).toContain('connectionChanged false');
  line.setSilent(false);
  await expect.poll(() => heard).toContain('missed');
  line.close();
});

test('continues with an empty database when the browser has deleted the old one', async () => {
  const other = await openTestPhone(sandbox.url, '19900000056');
  const { proof } = await openTestPhone(sandbox.url, '19900000055');
  const conversationId = `c2c_${other.userId}`;
  // The spy still opens databases, but also records each request. It has to be set before the
  // client opens its own.
  const opened = vi.spyOn(indexedDB, 'open');
  const client = openClient();
  const heard = hear(client);
  await client.logIn(proof.userId, proof.signature);
  await expect.poll(() => heard).toContain('connectionChanged true');
  await other.write('before', `c2c_${proof.userId}`, 'before');
  await expect.poll(() => heard).toContain('before');

  // The result of each recorded request is the open database. It is closed by force first, since
  // an open connection would block the deletion.
  for (const { value } of opened.mock.results) forceCloseDatabase(value.result);
  for (const name of await listStores(proof.userId)) await deleteDB(name);
  await other.write('unheard', `c2c_${proof.userId}`, 'unheard');
  await expect.poll(() => heard).toContain('listsOutdated');
  await expect.poll(() => heard.at(-1)).toBe('connectionChanged true');
  await other.write('after', `c2c_${proof.userId}`, 'after');
  await expect.poll(() => heard).toContain('after');
  await client.sendMessages(conversationId, [text('ours')]);
  // "before" was deleted with the database, so it can only have come back from the service.
  const all = ['ours', 'after', 'unheard', 'before'].map((words) => `${words} delivered`);
  await expect.poll(() => listTexts(client, conversationId)).toEqual(all);
});

test('reports a log-in on another device and an expired signature', async () => {
  const phone = await openTestPhone(sandbox.url, '19900000061');
  const client = openClient();
  const heard = hear(client);
  expect(await client.logIn(phone.userId, 'guessed')).toMatchObject({
    code: chatCode.signatureExpired,
  });
  await client.logIn(phone.userId, phone.proof.signature);
  await expect.poll(() => heard).toContain('connectionChanged true');
  // The same number on another device: its log-in ends the session of the first.
  const tablet = await openTestPhone(sandbox.url, '19900000061', 'tablet');
  await tablet.ask('logIn', {});
  await expect.poll(() => heard).toContain('kickedOffline');

  await client.logIn(phone.userId, phone.proof.signature);
  // Ends the session at the log-in service, after which the signature is no longer accepted.
  await clientOf(sandbox.url, AuthService, phone.sessionId).callLogout();
  await expect.poll(() => heard, { timeout: 5000 }).toContain('userSignatureExpired');
  // One event for each cause. The refused log-in at the start was told by its result only, not by
  // an event as well.
  expect(heard.filter((told) => /kicked|Signature/.test(told))).toHaveLength(2);
});

test('loads only the newest page of a long chat, and shows seen messages without a network', async () => {
  const other = await openTestPhone(sandbox.url, '19900000072');
  const { proof } = await openTestPhone(sandbox.url, '19900000071');
  const conversationId = `c2c_${other.userId}`;
  const theirs = numbers(300, 'theirs');
  for (const words of theirs) await other.write(words, `c2c_${proof.userId}`, words);
  theirs.reverse();
  // Set after the 300 messages are written, so that only the client's calls are counted.
  const fetched = vi.spyOn(globalThis, 'fetch');
  const countQuestions = (name: string) =>
    fetched.mock.calls.filter(([url]) => String(url).endsWith(name)).length;
  const client = openClient();
  await client.logIn(proof.userId, proof.signature);
  const { data: newest } = await client.listMessages(conversationId, '');
  expect(newest?.messages.map(toText)).toEqual(theirs.slice(0, 20));
  const last = newest?.messages.at(-1)?.msgID ?? '';
  const { data: older } = await client.listMessages(conversationId, last);
  expect(older?.messages.map(toText)).toEqual(theirs.slice(20, 40));
  expect(older?.hasMore).toBe(true);
  await client.listConversations('0');
  // At most one question for each of the two pages, and none for the list of conversations.
  expect(countQuestions('listMessages')).toBeLessThanOrEqual(2);
  client.dispose();

  const inTunnel = openClient('http://127.0.0.1:9');
  await inTunnel.logIn(proof.userId, proof.signature);
  const { data: kept } = await inTunnel.listMessages(conversationId, '');
  // Compares the whole page, so `hasMore` must also be the same as it was with a network.
  expect(kept).toEqual(newest);
  const { data: rows } = await inTunnel.listConversations('0');
  expect(rows?.conversations.map(({ lastMessage }) => lastMessage && toText(lastMessage))).toEqual([
    'theirs 299',
  ]);
});

test('marks messages as read at once, and at the service when it can be reached', async () => {
  const other = await openTestPhone(sandbox.url, '19900000082');
  const { proof } = await openTestPhone(sandbox.url, '19900000081');
  const line = await openTestProxy(sandbox.url);
  const client = openClient(line.url);
  const heard = hear(client);
  await client.logIn(proof.userId, proof.signature);
  await expect.poll(() => heard).toContain('connectionChanged true');
  await other.write('one', `c2c_${proof.userId}`, 'one');
  await expect.poll(() => heard).toContain('totalUnreadCountChanged 1');
  line.setSilent(true);
  await client.markConversationRead(`c2c_${other.userId}`);
  expect(heard.at(-1)).toBe('totalUnreadCountChanged 0');
  expect(await client.getTotalUnreadCount()).toMatchObject({ data: 0 });
  line.setSilent(false);
  // Forces a new connection, on which the client can tell the service what was read in the
  // meantime.
  line.cut();
  await other.write('two', `c2c_${proof.userId}`, 'two');
  await expect.poll(() => heard).toContain('two');
  // If the service hadn't learned that "one" was read, it would count 2 here.
  await expect.poll(() => heard.at(-1)).toBe('totalUnreadCountChanged 1');
  line.close();
});

test('deleted messages stay deleted, and the next message restores the conversation', async () => {
  const other = await openTestPhone(sandbox.url, '19900000092');
  const { proof } = await openTestPhone(sandbox.url, '19900000091');
  const conversationId = `c2c_${other.userId}`;
  const client = openClient();
  const heard = hear(client);
  await client.logIn(proof.userId, proof.signature);
  await other.write('old', `c2c_${proof.userId}`, 'old');
  await expect.poll(() => listTexts(client, conversationId)).toEqual(['old delivered']);
  await client.deleteConversation(conversationId);
  expect(heard).toContain(`conversationsDeleted ["${conversationId}"]`);
  expect((await client.listConversations('0')).data?.conversations).toEqual([]);
  expect(await listTexts(client, conversationId)).toEqual([]);
  await other.write('new', `c2c_${proof.userId}`, 'new');
  await expect.poll(() => listTexts(client, conversationId)).toEqual(['new delivered']);
  expect((await client.listConversations('0')).data?.conversations).toHaveLength(1);
});

test('reloads all lists when the service has a new log, and keeps pending messages', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'peltra-chat-'));
  // A service of its own, because the test stops it. Port 0 lets the system choose a free one.
  const first = await startSandbox({ port: 0, folder });
  const other = await openTestPhone(first.url, '19900000102');
  const { proof } = await openTestPhone(first.url, '19900000101');
  const conversationId = `c2c_${other.userId}`;
  const client = openClient(first.url);
  const heard = hear(client);
  await client.logIn(proof.userId, proof.signature);
  await other.write('before', `c2c_${proof.userId}`, 'before');
  await expect.poll(() => listTexts(client, conversationId)).toEqual(['before delivered']);
  expect(heard).not.toContain('listsOutdated');
  await first.stop();
  await client.sendMessages(conversationId, [text('waiting')]);

  // The same port keeps the client's URL valid, and the same folder keeps the stored messages:
  // "before" is still listed at the end.
  const second = await startSandbox({ port: Number(new URL(first.url).port), folder });
  await expect.poll(() => heard, { timeout: 10_000 }).toContain('waiting delivered');
  await expect.poll(() => heard, { timeout: 10_000 }).toContain('listsOutdated');
  const list = ['waiting delivered', 'before delivered'];
  await expect.poll(() => listTexts(client, conversationId)).toEqual(list);
  // The client goes first, so that it doesn't try to reconnect to a service that is being stopped.
  client.dispose();
  await second.stop();
  rmSync(folder, { recursive: true });
}, 30_000);
