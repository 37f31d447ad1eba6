import { expect, test } from 'vitest';
import { provideSandbox } from '../testSandbox.ts';
import { openTestPhone } from './testPhone.ts';

const sandbox = provideSandbox();

test('two people talk, each from their own side, and a repeated message counts once', async () => {
  const one = await openTestPhone(sandbox.url, '19900000001');
  const other = await openTestPhone(sandbox.url, '19900000002');
  await one.ask('logIn', {});
  await other.ask('logIn', {});
  const link = other.listen();
  expect(await link.hear()).toMatchObject({ isOutdated: true });

  const sent = await one.write('first', `c2c_${other.userId}`, '周六去爬山吗？');
  expect(sent).toMatchObject({ code: 0, data: { id: 'first', order: 1 } });
  expect(await one.write('first', `c2c_${other.userId}`, '周六去爬山吗？')).toEqual(sent);
  await one.write('second', `c2c_${other.userId}`, '早上七点出发');

  const { message, conversation } = await link.hearOf('message');
  expect(message).toMatchObject({ id: 'first', conversationId: `c2c_${one.userId}`, order: 1 });
  expect(conversation).toMatchObject({ userId: one.userId, unreadCount: 1 });
  expect(await link.hearOf('message')).toMatchObject({
    message: { id: 'second', order: 2 },
    totalUnreadCount: 2,
  });
  link.socket.close();
});
