/*
 * Runs the real clients against an HTTP server on the local machine, so that headers, encoding,
 * timeouts and broken connections are tested as they occur over a socket. Each test puts its own
 * handler in `answer` before it makes a call; the server collects the request body and passes it
 * on. The request context is shared by the tests, and its address is set anew for each one.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { GetClubInfoRequestSchema, GetClubInfoResponseSchema } from '#/proto/gen/peltra/club_pb';
import { authClient, peltraClient } from './clients';
import { requestContext } from './requestContext';
import { describeRpcError } from './viewState';

let server: Server;
let answer: (request: IncomingMessage, response: ServerResponse, body: Buffer) => void;
const onSessionExpired = vi.fn();

beforeEach(async () => {
  onSessionExpired.mockClear();
  server = createServer(async (request, response) => {
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk);
    answer(request, response, Buffer.concat(chunks));
  });
  // Port 0 lets the system choose a free port, which is known only once the server listens. The
  // request context can therefore be set up only after this.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  requestContext.initRequestContext(`http://127.0.0.1:${port}/api/`, onSessionExpired);
});

afterEach(() => {
  // `close` alone waits for requests that are still open, and one test leaves its request
  // unanswered.
  server.closeAllConnections();
  server.close();
});

function callLogout(timeoutMs?: number) {
  return authClient().callLogout({}, timeoutMs ? { timeoutMs } : {});
}

test('posts a message with the current headers and decodes the answer', async () => {
  requestContext.setApiToken('t1');
  requestContext.setApiUserAgent('Vallo/1.0.0 mode/小米');
  requestContext.setClubIdHeaderValue('current');
  // The client takes its headers now, so the later token `t2` must not reach the server. The club
  // in the call's options, however, replaces the current one.
  const client = peltraClient();
  requestContext.setApiToken('t2');
  answer = (request, response, body) => {
    expect(request.url).toBe('/api/ov.peltra.v1.PeltraService/GetClubInfo');
    expect(request.headers).toMatchObject({
      authorization: 't1',
      'content-type': 'application/protobuf',
      'x-peltra-club-id': 'managed',
      'x-peltra-user-agent': encodeURIComponent('Vallo/1.0.0 mode/小米'),
    });
    const { clubId } = fromBinary(GetClubInfoRequestSchema, body);
    const message = create(GetClubInfoResponseSchema, { background: `hello ${clubId}` });
    response.end(toBinary(GetClubInfoResponseSchema, message));
  };
  const info = await client.callGetClubInfo({ clubId: 'c1' }, { clubId: 'managed' });
  expect(info.background).toBe('hello c1');
});

// A body without a usable code gives `86503`, and a number such as 7 becomes text. The 500 row
// keeps its code but not its message `x`: users see the general text for it. The 401 row keeps the
// server's message, since `onSessionExpired` has no answer to give here.
test.each([
  [401, '{"code":"7","msg":"验证码错误"}', '7', '验证码错误'],
  [400, '{"msg":""}', '86503', '服务器异常'],
  [500, '{"code":"7","msg":"x"}', '7', '服务器异常'],
  [404, '{"code":7,"msg":"没有这个俱乐部"}', '7', '没有这个俱乐部'],
  [403, '{"msg":"不可以"}', '86503', '不可以'],
  [502, '<html>Bad gateway</html>', '86503', '服务器异常'],
])('turns status %i with %s into a message', async (status, body, code, text) => {
  answer = (_, response) => response.writeHead(status).end(body);
  const error = await callLogout().catch((thrown) => thrown);
  expect(error).toMatchObject({ code, httpStatus: status });
  expect(describeRpcError(error)).toBe(text);
});

// A message from `onSessionExpired` replaces the server's error and sets the code `86501`. Without
// one, the server's code and message stay.
test.each([
  ['登录已失效，请重新登录', '86501', '登录已失效，请重新登录'],
  [undefined, '7', '没有权限'],
])(
  'whether a refused session is over (%s) is asked with the token that was sent',
  async (message, code, text) => {
    onSessionExpired.mockResolvedValue(message);
    requestContext.setApiToken('t1');
    answer = (_, response) => {
      // The token changes while the call is under way, as after a new log-in. The question must
      // still be about `t1`, the token that was refused.
      requestContext.setApiToken('t2');
      response.writeHead(401).end('{"code":"7","msg":"没有权限"}');
    };
    const error = await callLogout().catch((thrown) => thrown);
    expect(error).toMatchObject({ code });
    expect(describeRpcError(error)).toBe(text);
    expect(onSessionExpired).toHaveBeenCalledExactlyOnceWith('t1');
  },
);

test('gives a long message on a slow connection a longer timeout', async () => {
  // Each digit takes one byte, so at 4 bytes per ms the upload adds about 1000 ms to the 50 ms
  // timeout, and an answer after 400 ms is in time. The log-out message is empty and gets just the
  // 50 ms.
  const cellphone = '1'.repeat(4000);
  answer = (_, response) => setTimeout(() => response.end(), 400);
  const sending = authClient().callGetSMSVerificationCode({ cellphone }, { timeoutMs: 50 });
  await expect(sending).resolves.toBeDefined();
  await expect(callLogout(50)).rejects.toMatchObject({ code: '86502' });
});

test('reports an answer that can not be decoded', async () => {
  // The status is 200, so the failure shows only when the body is decoded.
  answer = (_, response) => response.end('<html>请登录酒店网络</html>');
  const request = create(GetClubInfoRequestSchema);
  const error = await peltraClient()
    .callGetClubInfo(request)
    .catch((thrown) => thrown);
  expect(describeRpcError(error)).toBe('收到的数据无法识别，请检查网络后重试');
});

test('treats silence and a broken connection as network errors, but not a slow answer', async () => {
  answer = () => {};
  await expect(callLogout(50)).rejects.toMatchObject({ code: '86502', httpStatus: 0 });

  answer = (_, response) => response.destroy();
  await expect(callLogout()).rejects.toMatchObject({ code: '86502' });

  const message = toBinary(
    GetClubInfoResponseSchema,
    create(GetClubInfoResponseSchema, { background: '慢慢来' }),
  );
  // Sends one byte every 30 ms. The text alone has 9 bytes in UTF-8, plus at least 2 for its tag
  // and length, so the answer takes 330 ms or more. That is longer than the timeout of 200 ms,
  // which succeeds only because each chunk restarts it.
  answer = (_, response) => {
    let sent = 0;
    const timer = setInterval(() => {
      // Arguments are evaluated from left to right, so this is the single byte at `sent`, and
      // `sent` has moved on afterwards.
      response.write(message.subarray(sent, ++sent));
      if (sent < message.length) return;
      clearInterval(timer);
      response.end();
    }, 30);
  };
  const request = create(GetClubInfoRequestSchema);
  const info = await peltraClient().callGetClubInfo(request, { timeoutMs: 200 });
  expect(info.background).toBe('慢慢来');
});
