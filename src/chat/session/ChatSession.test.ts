/*
 * Runs a real `ChatSession` against a fake chat client, with fake timers and mocked dialogs.
 * `openSession` prepares the codes that the client answers to log-ins, and `tell` raises events as
 * the service would. The signatures that reach the client show which log-ins took place and
 * whether they used the cache or a new request. Stored entries outlive a session within a test, so
 * a second `openSession` acts like a restart of the app.
 */
import { create } from '@bufbuild/protobuf';
import { beforeEach, expect, test, vi } from 'vitest';
import { CodedException, newNetworkError } from '#/data/errors';
import { requestContext } from '#/data/requestContext';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import type { ChatClient, ChatListener } from '#/platform/chat/chatClient';
import type { ChatResult } from '#/platform/chat/chatTypes';
import { LoginImResponseSchema } from '#/proto/gen/peltra/auth_pb';
import { AccountService } from '#/services/accountService';
import { clearServices, registerService } from '#/services/locator';
import { ValueNotifier } from '#/services/notifier';
import { AppSession } from '#/services/session';
import { askInConfirmDialog, showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { ChatSession } from './ChatSession';

vi.mock('#/widgets/dialog/confirmDialog', () => ({
  askInConfirmDialog: vi.fn(),
  showConfirmDialog: vi.fn(async () => 'right'),
}));

const callLoginIm = vi.fn();
// Vitest lifts this call above the imports, so the factory may touch `callLoginIm` only inside
// `authClient`, which runs later.
vi.mock('#/data/clients', () => ({ authClient: () => ({ callLoginIm }) }));

let deactivation: Promise<unknown> | undefined;
const logoutAndShowLogin = vi.fn(async () => {});
const entries = new Map<string, string>();
const box = {
  readKeyValueString: async (key: string) => entries.get(key) ?? '',
  putKeyValue: async (key: string, value: string) => void entries.set(key, value),
} as unknown as KeyValueBox;

/** A client that accepts one signature and returns prepared answers. */
class FakeClient {
  userId = '';
  /**
   * Codes for the coming log-ins, in order. Once they are used up, a log-in succeeds with 0.
   */
  answers: number[] = [];
  readonly logIns: string[] = [];
  readonly deleted: string[] = [];
  readonly listeners: ChatListener[] = [];

  addListener(listener: ChatListener) {
    this.listeners.push(listener);
    // Removes nothing, so events still reach a session after it is closed. The test of `close`
    // depends on that.
    return () => {};
  }
  async openStore(userId: string) {
    this.userId = userId;
  }
  async logIn(_: string, signature: string): Promise<ChatResult> {
    this.logIns.push(signature);
    return { code: this.answers.shift() ?? 0, description: 'why' };
  }
  async logOut() {
    this.userId = '';
    return { code: 0, description: '' };
  }
  async getTotalUnreadCount() {
    return { code: 0, description: '', data: 3 };
  }
  async deleteConversation(id: string) {
    this.deleted.push(id);
  }
  dispose() {}
  tell(event: 'kickedOffline' | 'userSignatureExpired') {
    for (const listener of this.listeners) listener[event]?.();
  }
}

let client: FakeClient;
let session: ChatSession;
const signs = { totalUnreadCount: new ValueNotifier(0), isConnected: new ValueNotifier(false) };

function openSession(...answers: number[]): void {
  client = new FakeClient();
  client.answers = answers;
  session = new ChatSession(client as unknown as ChatClient, box, signs);
}

beforeEach(() => {
  vi.useFakeTimers();
  // Clears the recorded calls but keeps the implementations.
  vi.clearAllMocks();
  entries.clear();
  clearServices();
  registerService(AccountService, { logoutAndShowLogin } as unknown as AccountService);
  deactivation = undefined;
  registerService(AppSession, {
    // A getter, so that a test can set `deactivation` after the service is registered.
    get deactivation() {
      return deactivation;
    },
  } as AppSession);
  requestContext.setApiToken('t1');
  let signatures = 0;
  // Set again before each test because some replace it with a rejection. The counter makes each
  // request recognizable: `s1` is the first signature fetched, `s2` the second.
  callLoginIm.mockImplementation(async () =>
    create(LoginImResponseSchema, { imUserId: 'im-1', userSig: `s${++signatures}` }),
  );
});

/**
 * Lets pending promises and timers that are due now run, without moving the clock.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

test('opens the cached chats without a network', async () => {
  openSession();
  await session.openChat();
  await settle();
  callLoginIm.mockRejectedValue(newNetworkError('tunnel'));

  // Requests fail from here on, so the `s1` below can only come from the entries that the first
  // session stored.
  openSession(9508);
  expect(await session.openChat()).toMatchObject({ userId: 'im-1' });
  await settle();
  expect(signs.totalUnreadCount.getValue()).toBe(3);
  expect(client.logIns).toEqual(['s1']);
});

test('the first log-in fails without a network, and is retried', async () => {
  callLoginIm.mockRejectedValue(newNetworkError('tunnel'));
  openSession();
  await expect(session.openChat()).rejects.toThrow(CodedException);
  callLoginIm.mockResolvedValue(create(LoginImResponseSchema, { imUserId: 'im-1', userSig: 's' }));
  // The retries start from an interval of 200 ms, so one falls within this time. It can succeed
  // because a failed opening is forgotten and the store is opened anew, now with a signature to
  // fetch.
  await vi.advanceTimersByTimeAsync(400);
  expect(client.logIns).toEqual(['s']);
});

// A refused signature is renewed once: 70001 leads to `s2`, which is accepted as no answers are
// left. In the second row `s2` is refused too, and the user is logged out. 70014 refuses the
// account, so a new signature isn't tried. An unknown code like 12345 changes nothing.
test.each([
  { answers: [70001], logIns: ['s1', 's2'], dialogs: 0 },
  { answers: [70001, 70003], logIns: ['s1', 's2'], dialogs: 1 },
  { answers: [70014], logIns: ['s1'], dialogs: 1 },
  { answers: [12345], logIns: ['s1'], dialogs: 0 },
])('answers $answers: signatures $logIns, and $dialogs log-outs', async (course) => {
  openSession(...course.answers);
  await session.openChat();
  await settle();
  expect(client.logIns).toEqual(course.logIns);
  expect(showConfirmDialog).toHaveBeenCalledTimes(course.dialogs);
  expect(logoutAndShowLogin).toHaveBeenCalledTimes(course.dialogs);
});

test('asks once after a log-in on another device, and can log in again', async () => {
  let answer: (button: 'left' | 'right') => void = () => {};
  vi.mocked(askInConfirmDialog).mockImplementation(
    () => new Promise((resolve) => (answer = resolve)),
  );
  // This answer to the log-in already opens the dialog. The two events that follow find it open
  // and are ignored, which makes one question for three reports.
  openSession(6208);
  await session.openChat();
  await settle();
  client.tell('kickedOffline');
  client.tell('kickedOffline');
  expect(askInConfirmDialog).toHaveBeenCalledOnce();
  // Staying on this device fetches a new signature instead of using the cached `s1` again.
  answer('right');
  await settle();
  expect(client.logIns).toEqual(['s1', 's2']);

  // The earlier answer has ended the first question, so this event opens a second dialog, and
  // `answer` now belongs to that one.
  client.tell('kickedOffline');
  answer('left');
  await settle();
  expect(logoutAndShowLogin).toHaveBeenCalledOnce();
  expect(client.logIns).toHaveLength(2);
});

test('never logs in again after the session is closed', async () => {
  openSession(9508);
  await session.openChat();
  await settle();
  // The log-out wins the race against its time limit, since the fake client needs no timer and the
  // clock stands still.
  await session.close();
  client.tell('userSignatureExpired');
  client.tell('kickedOffline');
  // Long enough for a retry to show itself if one were still planned.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(client.logIns).toHaveLength(1);
  expect(client.userId).toBe('');
  expect(askInConfirmDialog).not.toHaveBeenCalled();
  await expect(session.openChat()).rejects.toThrow();
});

test('does not renew the signature while the account is being deleted', async () => {
  openSession();
  await session.openChat();
  await settle();
  let endAccount = () => {};
  deactivation = new Promise<void>((resolve) => {
    endAccount = resolve;
  });
  // The renewal waits for `deactivation`, so no request goes out while the promise is pending.
  client.tell('userSignatureExpired');
  await settle();
  expect(callLoginIm).toHaveBeenCalledOnce();
  await session.close();
  // The waiting renewal goes on now, but the session has been closed in the meantime and its
  // log-in returns before any request.
  endAccount();
  await settle();
  expect(callLoginIm).toHaveBeenCalledOnce();

  openSession();
  deactivation = undefined;
  await session.openChat();
  client.tell('userSignatureExpired');
  await settle();
  // Only the last log-in is checked, because the renewal may abort the first one before it reaches
  // the client. `s2` also shows that this session opened with the cached `s1`; a fetch at the
  // opening would have made the renewal `s3`.
  expect(client.logIns.at(-1)).toBe('s2');
});

test('deletes the conversation of a group that the user has left', async () => {
  openSession();
  await session.openChat();
  // Opening the store gave the client the user ID `im-1`. The exit of `im-2` is therefore another
  // member's and leaves `g1` alone, while the second event concerns the user.
  for (const { memberExited } of client.listeners) {
    memberExited?.('g1', { userId: 'im-2', nickname: '', faceUrl: '' });
    memberExited?.('g2', { userId: 'im-1', nickname: '', faceUrl: '' });
  }
  expect(client.deleted).toEqual(['group_g2']);
});
