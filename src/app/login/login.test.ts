/*
 * Checks the log-in flow below its pages: the format of phone numbers, the rule for complete
 * profiles, and the view models for the code and for the log-in. A fake client replaces the
 * server, and fake timers drive the countdown, so a minute passes without waiting. Answers and
 * call counts are reset before each test, so a test sets up the answers that it needs.
 */
import { create } from '@bufbuild/protobuf';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AppException } from '#/data/errors';
import { navigation } from '#/navigation/navigator';
import {
  GetSMSVerificationCodeResponseSchema,
  LoginResponseSchema,
  SmsVerificationType,
} from '#/proto/gen/peltra/auth_pb';
import { GenderOfPeltra, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { clearServices, registerService } from '#/services/locator';
import { isProfileComplete } from '#/services/profileCompletion';
import { AppSession } from '#/services/session';
import { getToastState } from '#/widgets/toast/toasts';
import { formatCellphoneForDisplay } from './cellphone';
import { LoginViewModel } from './LoginViewModel';
import { SmsVerifyViewModel } from './SmsVerifyViewModel';

/**
 * `vi.mock` is moved above the imports, so the object that its factory uses must be created by
 * `vi.hoisted`.
 */
const backend = vi.hoisted(() => ({
  callGetSMSVerificationCode: vi.fn(),
  callLogin: vi.fn(),
}));
vi.mock('#/data/clients', () => ({ authClient: () => backend }));

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
});
afterEach(() => vi.useRealTimers());

// The second number has seven digits, so the pattern for eleven doesn't match and only the country
// code is put in front.
it.each([
  ['13812345678', '+86 138 1234 5678'],
  ['1381234', '+86 1381234'],
])('shows %s as %s', (cellphone, shown) => {
  expect(formatCellphoneForDisplay(cellphone, '+86')).toBe(shown);
});

it('treats a profile as complete only with a nickname, a gender and a picture', () => {
  const whole = { nickname: '小山', gender: GenderOfPeltra.GENDER_MALE, avatarUrl: '/a.jpg' };
  // Lays the given fields over a whole profile, so each case below lacks exactly one thing.
  const isComplete = (missing: object) =>
    isProfileComplete(create(UserBaseProfileSchema, { ...whole, ...missing }));
  expect(isComplete({})).toBe(true);
  expect(isComplete({ nickname: '' })).toBe(false);
  expect(isComplete({ gender: GenderOfPeltra.GENDER_UNSPECIFIED })).toBe(false);
  expect(isComplete({ avatarUrl: undefined })).toBe(false);
});

describe('the code page', () => {
  const codeSent = (challengeToken: string) =>
    create(GetSMSVerificationCodeResponseSchema, { challengeToken });
  const onCodeEntered = vi.fn();

  // Types before `onStart`, as a fast user can. The default '' equals the model's initial code and
  // so counts as no change. Advancing by 0 ms lets the promises of an immediate answer settle
  // without moving the countdown.
  async function openPage(earlyCode = '') {
    const model = new SmsVerifyViewModel({
      cellphone: '13812345678',
      countryCode: '+86',
      type: SmsVerificationType.REGISTER_LOGIN,
      onCodeEntered,
    });
    await model.changeCode(earlyCode);
    model.onStart();
    await vi.advanceTimersByTimeAsync(0);
    return model;
  }

  it('restarts the countdown after each sent code', async () => {
    backend.callGetSMSVerificationCode.mockResolvedValue(codeSent('first'));
    const model = await openPage();
    // 60 - 59 = 1 second is left. The tick at 60 s then brings it to 0 and clears the interval, so
    // no timer remains.
    await vi.advanceTimersByTimeAsync(59_000);
    expect(model.secondsLeft).toBe(1);
    await vi.advanceTimersByTimeAsync(1001);
    expect(model.secondsLeft).toBe(0);
    expect(vi.getTimerCount()).toBe(0);

    // Two digits are too few to submit. They are the same before and after the request, so they
    // belong to the old message and are cleared when the new code is sent.
    model.changeCode('12');
    await model.sendCode();
    expect(model.code).toBe('');
    // The countdown starts again at 60, and two ticks leave 58. A single timer shows that the old
    // interval was replaced.
    await vi.advanceTimersByTimeAsync(2001);
    expect(model.secondsLeft).toBe(58);
    expect(vi.getTimerCount()).toBe(1);
  });

  it('continues the countdown of a code that was sent before a reload', async () => {
    // The code was sent 45 s ago, so 60 - 45 = 15 seconds are left.
    const model = new SmsVerifyViewModel({
      cellphone: '13812345678',
      countryCode: '+86',
      type: SmsVerificationType.REGISTER_LOGIN,
      sent: { challengeToken: 'first', sentAt: new Date(Date.now() - 45_000) },
      onCodeEntered,
    });
    model.onStart();
    expect(model.secondsLeft).toBe(15);
    // Sets the wall clock back by an hour. The countdown follows `performance.now()`, so five
    // seconds later it shows 15 - 5 = 10.
    vi.setSystemTime(Date.now() - 3_600_000);
    await vi.advanceTimersByTimeAsync(5000);
    expect(model.secondsLeft).toBe(10);
    await model.changeCode('1234');
    // The token comes from the arguments, so the typed code is submitted without requesting a new
    // one.
    expect(onCodeEntered).toHaveBeenCalledWith('first', '1234');
    expect(backend.callGetSMSVerificationCode).not.toHaveBeenCalled();
    model.dispose();
  });

  it('keeps the typed text when a new code can not be sent', async () => {
    backend.callGetSMSVerificationCode.mockResolvedValueOnce(codeSent('first'));
    const model = await openPage();
    await vi.advanceTimersByTimeAsync(60_000);
    await model.changeCode('123');
    // The second request fails. That ends the countdown but leaves both the typed text and the
    // first token alone, since they change only on success.
    backend.callGetSMSVerificationCode.mockRejectedValueOnce(new AppException('no network'));
    await model.sendCode();
    expect(getToastState().toast?.text).toContain('no network');
    expect(model).toMatchObject({ code: '123', secondsLeft: 0, isSending: false });

    await model.changeCode('1234');
    // The fourth digit completes the code, which goes out with the token of the message that did
    // arrive.
    expect(onCodeEntered).toHaveBeenCalledWith('first', '1234');
  });

  it('allows another request at once when the first code can not be sent', async () => {
    backend.callGetSMSVerificationCode.mockRejectedValueOnce(new AppException('no network'));
    const model = await openPage();
    // `onStart` begins the countdown before the answer is known, so a failure has to stop it.
    // Without a token, `hasSent` stays false.
    expect(model).toMatchObject({ secondsLeft: 0, isSending: false, hasSent: false });
    expect(vi.getTimerCount()).toBe(0);
    backend.callGetSMSVerificationCode.mockResolvedValue(codeSent('second'));
    await model.sendCode();
    expect(model.hasSent).toBe(true);
    model.dispose();
  });

  // In both cases `isSending` is true while the user types, so `changeCode` holds the code back.
  // `requestCode` then finds that the text differs from the '' it started with, keeps it, and
  // submits it with the new token.
  it.each([
    ['before the request', '1234', ''],
    ['before the answer', '', '1234'],
  ])('submits a code that is typed %s after the answer', async (_, early, late) => {
    // `setTimeout` passes its third argument to `resolve`. The 3 seconds start here, but opening
    // the page doesn't move the clock.
    backend.callGetSMSVerificationCode.mockReturnValue(
      new Promise((resolve) => setTimeout(resolve, 3000, codeSent('late'))),
    );
    const model = await openPage(early);
    if (late) await model.changeCode(late);
    expect(onCodeEntered).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(3000);
    expect(onCodeEntered.mock.calls).toEqual([['late', '1234']]);
  });

  it('submits each new code of four digits once', async () => {
    backend.callGetSMSVerificationCode.mockResolvedValue(codeSent('token'));
    const model = await openPage();
    // Three and fewer digits are held back, and the repeated '1234' is no change, so one call
    // remains.
    for (const text of ['1', '123', '1234', '1234']) await model.changeCode(text);
    expect(onCodeEntered).toHaveBeenCalledTimes(1);
    await model.changeCode('1235');
    expect(onCodeEntered).toHaveBeenLastCalledWith('token', '1235');
    // Deleting a digit makes the next '1235' a change again. It is submitted anew, which makes
    // three calls with '1234' and the first '1235'.
    await model.changeCode('123');
    await model.changeCode('1235');
    expect(onCodeEntered).toHaveBeenCalledTimes(3);
  });

  it('allows another request at once after a refused code', async () => {
    backend.callGetSMSVerificationCode.mockResolvedValue(codeSent('token'));
    const model = await openPage();
    // The mock returns undefined here, which isn't a refusal, so the countdown stays at 60.
    await model.changeCode('1234');
    expect(model.secondsLeft).toBe(60);
    onCodeEntered.mockResolvedValue('refused');
    await model.changeCode('1235');
    // A refusal ends the countdown but keeps the digits, so the user can correct them.
    expect(model).toMatchObject({ secondsLeft: 0, code: '1235' });
  });

  it('ignores an answer after the page was closed', async () => {
    let answer = (_: unknown) => {};
    backend.callGetSMSVerificationCode.mockReturnValue(
      new Promise((resolve) => {
        // Hands the promise's `resolve` to the test, which can then answer after the page was
        // closed.
        answer = resolve;
      }),
    );
    const model = await openPage();
    model.dispose();
    answer(codeSent('late'));
    await vi.runAllTimersAsync();
    // Disposing clears the running interval, and the late answer must not start another one.
    expect(vi.getTimerCount()).toBe(0);
  });
});

describe('logging in', () => {
  const profile = { nickname: '小山', gender: GenderOfPeltra.GENDER_FEMALE, avatarUrl: '/a.jpg' };
  const session = { loginResponse: undefined, setSession: vi.fn() };

  beforeEach(() => {
    clearServices();
    registerService(AppSession, session as unknown as AppSession);
    // Imitates the part of the session that the log-in relies on: after `setSession`, the profile
    // is read from `loginResponse`.
    session.setSession.mockImplementation(async (_token, response) => {
      session.loginResponse = response;
    });
  });

  it('sends one request when the code is entered twice', async () => {
    const goTo = vi.spyOn(navigation, 'popAllAndGo').mockResolvedValue();
    const response = create(LoginResponseSchema, { sessionId: 's1', profile });
    backend.callLogin.mockResolvedValue(response);
    const model = new LoginViewModel();
    // Both calls start in the same turn. The first sets its flag before it waits, so the second
    // returns without a request.
    await Promise.all([model.submitSmsLogin('t', '1234'), model.submitSmsLogin('t', '1234')]);
    expect(backend.callLogin).toHaveBeenCalledTimes(1);
    expect(session.setSession).toHaveBeenCalledWith('s1', response, { persist: true });
    // The profile has a nickname, a gender and a picture, so the user skips '/complete_profile'.
    expect(goTo.mock.calls).toEqual([['/']]);
  });

  it('shows the error and allows a retry', async () => {
    const goTo = vi.spyOn(navigation, 'popAllAndGo').mockResolvedValue();
    backend.callLogin.mockRejectedValue(new AppException('验证码错误'));
    const model = new LoginViewModel();
    await model.submitSmsLogin('t', '0000');
    expect(getToastState()).toMatchObject({
      toast: { text: expect.stringContaining('验证码错误') },
    });
    // The loading toast must be gone after a failure, or it would stay beside the error.
    expect(getToastState().loading).toBeUndefined();
    await model.submitSmsLogin('t', '1111');
    // The second call reaches the server, since the flag is cleared after a failure too.
    expect(backend.callLogin).toHaveBeenCalledTimes(2);
    expect(goTo).not.toHaveBeenCalled();
  });
});
