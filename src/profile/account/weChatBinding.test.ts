/*
 * Tests the binding from the delivered WeChat response to the stored login, with only the backend
 * client replaced. The config database runs on an in-memory IndexedDB, and the view model, the
 * retries and the response handlers are the real ones. The tests deliver a response and then wait
 * for its effects, because the handler returns no promise.
 */
import 'fake-indexeddb/auto';
import { create } from '@bufbuild/protobuf';
import { beforeEach, expect, it, vi } from 'vitest';
import { newNetworkError } from '#/data/errors';
import { getAuthConfig, openConfigDatabase } from '#/data/stores/configDatabase';
import type { WeChatResponse } from '#/platform/wechat/weChatRequest';
import { deliverWeChatResponse } from '#/platform/wechat/weChatResponses';
import { messageToProtoJson } from '#/proto/fieldNumberJson';
import { BindWeixinResponseSchema, LoginResponseSchema } from '#/proto/gen/peltra/auth_pb';
import { clearServices, registerService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { getToastState } from '#/widgets/toast/toasts';
import { WeChatBindingViewModel } from './WeChatBindingViewModel';
import { isWeChatBound } from './weChatBinding';

/**
 * vi.mock is moved above the imports, so the object its factory uses has to be hoisted too.
 */
const backend = vi.hoisted(() => ({ callBindWeixin: vi.fn() }));
vi.mock('#/data/clients', () => ({ authClient: () => backend }));

/**
 * The one form of response that leads to a call: right type, no error, and a code.
 */
const authorised: WeChatResponse = { type: 'authorise', errorCode: 0, code: 'c1' };
const answerOf = (bindWeixin: boolean) =>
  create(BindWeixinResponseSchema, { bindweixinInfo: { bindWeixin } });

let session: { token: string };
let model: WeChatBindingViewModel;

beforeEach(async () => {
  // Also removes the answers that an earlier test gave the mock.
  vi.resetAllMocks();
  await openConfigDatabase();
  const loginResponse = create(LoginResponseSchema, { sessionId: 'hers' });
  // The stored login must exist before the model is made, since the model reads it in a field
  // initialiser. Without it, setWeChatBound would also have nothing to update.
  getAuthConfig().loginResponseJson = messageToProtoJson(LoginResponseSchema, loginResponse);
  clearServices();
  session = { token: 'hers' };
  // Object.assign returns the session object itself, so a test that changes session.token changes
  // the registered service.
  registerService(AppSession, Object.assign(session, { loginResponse }) as unknown as AppSession);
  model = new WeChatBindingViewModel();
  model.onStart();
  // Vitest runs a returned function after each test. Disposing takes this model's handler away, so
  // that it can't react to the next test's responses.
  return () => model.dispose();
});

it('binds only once for two codes and updates the stored session', async () => {
  backend.callBindWeixin.mockResolvedValue(answerOf(true));
  deliverWeChatResponse(authorised);
  // Arrives while the first call is still open, so isBinding turns it away.
  deliverWeChatResponse({ ...authorised, code: 'c2' });
  await vi.waitFor(() => expect(model.isBinding).toBe(false));
  expect(backend.callBindWeixin).toHaveBeenCalledOnce();
  expect(model.isBound).toBe(true);
  expect(isWeChatBound()).toBe(true);
});

it('finds out after a lost answer whether the account is bound', async () => {
  // The first call fails with a network error, which is no refusal, so it is repeated after a
  // pause. Fake timers skip that pause.
  vi.useFakeTimers();
  backend.callBindWeixin.mockRejectedValueOnce(newNetworkError(undefined));
  backend.callBindWeixin.mockResolvedValue(answerOf(true));
  deliverWeChatResponse(authorised);
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  await vi.waitFor(() => expect(isWeChatBound()).toBe(true));
});

it('stays unbound when the backend refuses', async () => {
  // The call itself succeeds here; the refusal is the false inside the answer.
  backend.callBindWeixin.mockResolvedValue(answerOf(false));
  deliverWeChatResponse(authorised);
  await vi.waitFor(() => expect(getToastState().toast?.text).toBe('绑定失败'));
  expect(model.isBound).toBe(false);
});

it('does not change the next session when an answer comes after the log-out', async () => {
  backend.callBindWeixin.mockResolvedValue(answerOf(true));
  deliverWeChatResponse(authorised);
  // The model has already noted the token 'hers' when this line runs, because it does so before
  // its first await. The answer then finds 'his' and is ignored.
  session.token = 'his';
  await vi.waitFor(() => expect(model.isBinding).toBe(false));
  expect(isWeChatBound()).toBe(false);
});

// In turn: an error code other than 0, a missing code, and a response of another type.
it.each<WeChatResponse>([
  { type: 'authorise', errorCode: -4 },
  { type: 'authorise', errorCode: 0 },
  { type: 'shareWebPage', errorCode: 0, code: 'c1' },
])('sends no request after %o', (response) => {
  deliverWeChatResponse(response);
  expect(backend.callBindWeixin).not.toHaveBeenCalled();
});
