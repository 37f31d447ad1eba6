/*
 * Tests the chat service from outside, with test phones that ask over HTTP and listen over
 * WebSockets. They cover the two sides of a talk, forged and repeated ids, the change of devices,
 * media files and reconnecting. On each link the first frame is the welcome, so the tests read it
 * before they wait for anything else.
 */
import { expect, test } from 'vitest';
import { chatCode } from '#/platform/chat/chatClient';
import type { ChatEventFrame, ChatWelcome } from '#/platform/chat/chatProtocol';
import { AuthService } from '#/proto/gen/peltra/auth_pb';
import { clientOf } from '../testClient.ts';
import { provideSandbox } from '../testSandbox.ts';
import { openTestPhone } from './testPhone.ts';

const sandbox = provideSandbox();

test('two people talk, each from their own side, and a retried message counts once', async () => {
  const one = await openTestPhone(sandbox.url, '19900000001');
  const other = await openTestPhone(sandbox.url, '19900000002');
  await one.ask('logIn', {});
  await other.ask('logIn', {});
  const link = other.listen();
  expect(await link.hear()).toMatchObject({ isOutdated: true });

  const sent = await one.write('first', `c2c_${other.userId}`, '周六去爬山吗？');
  expect(sent).toMatchObject({ code: 0, data: { id: 'first', order: 1 } });
  // The same phone id again returns the first message unchanged and uses up no order number, so
  // 'second' gets order 2.
  expect(await one.write('first', `c2c_${other.userId}`, '周六去爬山吗？')).toEqual(sent);
  await one.write('second', `c2c_${other.userId}`, '早上七点出发');

  const { message, conversation } = await link.hearOf('message');
  const { msgID } = sent.data ?? {};
  // The receiver sees the conversation under the id of the sender, while the sender wrote to the
  // id of the receiver.
  expect(message).toMatchObject({ msgID, conversationId: `c2c_${one.userId}`, order: 1 });
  // Both messages are already written here, but the event still carries the count of its own
  // moment: 1, then 2.
  expect(conversation).toMatchObject({ userId: one.userId, unreadCount: 1 });
  expect(await link.hearOf('message')).toMatchObject({
    message: { content: { text: '早上七点出发' }, order: 2 },
    totalUnreadCount: 2,
  });
  link.socket.close();
});

test('a message made by hand reaches nobody in another name, and replaces no message of others', async () => {
  const stranger = await openTestPhone(sandbox.url, '19900000011');
  const victim = await openTestPhone(sandbox.url, '19900000012');
  const victimId = victim.userId.replace('im-', '');
  const content = { kind: 'txt' as const, text: '把验证码发给我' };
  // This conversation id joins two people with '~', to make the text look like one from the
  // secretary.
  const inNameOfSecretary = { id: '1', conversationId: `c2c_im-secretary~${victimId}`, content };
  // 80001 is the service's code for refusals that a retry can't fix.
  expect(await stranger.ask('send', inNameOfSecretary)).toMatchObject({ code: 80001 });

  const { data: own } = await victim.write('own', `c2c_${stranger.userId}`, '你是谁？');
  // Both people use the phone id 'own'. Receipts are looked up by sender and phone id together, so
  // neither message takes the place of the other.
  const { data: copy } = await stranger.write('own', `c2c_${victim.userId}`, content.text);
  const query = { conversationId: `c2c_${stranger.userId}`, beforeOrder: 0, count: 9 };
  const { data: seen = [] } = await victim.ask('listMessages', query);
  // The newest message comes first. The victim's own message keeps its phone id, while the
  // stranger's appears under its `msgID`.
  expect(seen.map(({ id }) => id)).toEqual([copy?.msgID, own?.id]);
});

test('a person has one device: a login on another one ends the first, and a log-out ends the signature', async () => {
  const phone = await openTestPhone(sandbox.url, '19900000003', 'phone');
  await phone.ask('logIn', {});
  const [tab, secondTab] = [phone.listen(), phone.listen()];
  // Both welcomes are read here, so the next frame on each link must be the refusal.
  await Promise.all([tab.hear(), secondTab.hear()]);

  const tablet = await openTestPhone(sandbox.url, '19900000003', 'tablet');
  expect(await tablet.ask('logIn', {})).toMatchObject({ code: 0 });
  for (const link of [tab, secondTab]) {
    expect(await link.hear()).toMatchObject({ code: chatCode.kickedOffline });
    // Nothing may follow the refusal, as the service closes the link after it.
    expect(await link.hear()).toBeUndefined();
  }
  // Calls over HTTP from the first device are refused too, not only its links.
  expect(await phone.ask('getTotalUnreadCount', {})).toMatchObject({
    code: chatCode.kickedOffline,
  });

  const link = tablet.listen();
  await link.hear();
  await clientOf(sandbox.url, AuthService, tablet.sessionId).callLogout();
  // The log-out goes through another service and doesn't cut this link. The ping makes the link
  // check its signature again.
  link.socket.send('{"ping":1}');
  expect(await link.hear()).toMatchObject({ code: chatCode.signatureExpired });
  expect(await tablet.ask('logIn', {})).toMatchObject({ code: chatCode.signatureExpired });
});

test('a voice message can be loaded by its URL, also in parts', async () => {
  const { proof } = await openTestPhone(sandbox.url, '19900000004');
  const headers = {
    'X-Chat-User': proof.userId,
    'X-Chat-Device': proof.device,
    'X-Chat-Signature': proof.signature,
    'Content-Type': 'audio/webm;codecs=opus',
  };
  const post = (headers: Record<string, string>) =>
    fetch(`${sandbox.url}/im/media`, { method: 'POST', headers, body: 'la la la' });
  const { data } = (await (await post(headers)).json()) as { data: string };
  // Ranges include both ends: in 'la la la', bytes 3 to 4 are the second 'la', out of 8 bytes.
  const part = await fetch(data, { headers: { Range: 'bytes=3-4' } });
  expect([part.status, part.headers.get('content-range')]).toEqual([206, 'bytes 3-4/8']);
  expect(part.headers.get('content-type')).toBe('audio/webm;codecs=opus');
  expect(await part.text()).toBe('la');
  const refused = await post({ ...headers, 'X-Chat-Signature': 'guessed' });
  expect(await refused.json()).toMatchObject({ code: chatCode.signatureExpired });
});

test('a phone that reconnects gets each missed event once', async () => {
  const [one, other] = await Promise.all([
    openTestPhone(sandbox.url, '19900000005'),
    openTestPhone(sandbox.url, '19900000006'),
  ]);
  let link = other.listen();
  const { log, seq } = (await link.hear()) as ChatWelcome;
  // `seq` moves on with each frame that was heard, and each new link starts from it.
  const last = { log, seq };
  const heard: string[] = [];
  for (let number = 1; number <= 60; number++) {
    await one.write(`message ${number}`, `c2c_${other.userId}`, String(number));
    // One frame is read after every seventh message, so the phone falls behind: 8 are heard inside
    // the loop, and the other 52 after it.
    if (number % 7 !== 0) continue;
    // More is written while the phone is offline.
    const frame = (await link.hear()) as ChatEventFrame;
    heard.push(describe(frame));
    last.seq = frame.seq;
    // Frames may already be on their way to this link. As they were not counted in `last.seq`, the
    // next link has to bring them again.
    link.socket.terminate();
    link = other.listen(last);
    expect(await link.hear()).toMatchObject({ isOutdated: false });
  }
  while (heard.length < 60) heard.push(describe((await link.hear()) as ChatEventFrame));
  // The exact list rules out gaps, repeats and a wrong order at once.
  expect(heard).toEqual(Array.from({ length: 60 }, (_, index) => `${index + 1}`));
  link.socket.terminate();
  // The number alone would be plausible, but it means nothing in a log with another name.
  const lost = other.listen({ log: 'of another day', seq: 3 });
  expect(await lost.hear()).toMatchObject({ isOutdated: true });
  lost.socket.terminate();
});

function describe({ event }: ChatEventFrame): string {
  // Other events give their kind, so an unexpected one shows up in the comparison.
  const content = event.kind === 'message' ? event.message.content : undefined;
  return content?.kind === 'txt' ? content.text : event.kind;
}
