import { authClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import type { SmsVerifyArgs } from '../routes';

export const smsCodeLength = 4;
const secondsUntilResend = 60;

export class SmsVerifyViewModel extends BaseViewModel {
  code = '';
  secondsLeft = secondsUntilResend;
  /** True while a code is requested. Already true before `onStart`, since the user can type earlier. */
  isSending: boolean;
  private challengeToken: string;
  private countdown: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly args: SmsVerifyArgs) {
    super();
    this.isSending = !args.sent;
    this.challengeToken = args.sent?.challengeToken ?? '';
    this.track(() => clearInterval(this.countdown));
  }

  /** True after the first code was sent. It stays valid when a request for another one fails. */
  get hasSent(): boolean {
    return this.challengeToken !== '';
  }

  override onStart(): void {
    const { sent } = this.args;
    if (sent) {
      this.startCountdown(Date.now() - sent.sentAt.getTime());
    } else {
      this.startCountdown();
      void this.requestCode('');
    }
  }

  readonly sendCode = async (): Promise<void> => {
    if (!this.isSending) await this.requestCode(this.code);
  };

  private async requestCode(oldCode: string): Promise<void> {
    this.isSending = true;
    this.notify();
    const { cellphone, type } = this.args;
    const request = { cellphone, type };
    const answer = await wrapAsViewState(authClient().callGetSMSVerificationCode(request));
    if (this.isDisposed) return;
    this.isSending = false;
    if (answer.state === 'failed') this.endCountdown();
    // The message may arrive before the response. A code that was typed meanwhile belongs to the new response.
    const isTyped = this.code !== oldCode;
    await awaitViewStateWithToast(answer, ({ challengeToken }) => {
      if (!isTyped) this.code = '';
      this.challengeToken = challengeToken;
      this.args.onCodeSent?.(challengeToken);
      this.startCountdown();
    });
    this.notify();
    if (isTyped) await this.enterCode();
  }

  /** Submits a code of four digits at once. Ignores events without a change, so that it is sent only once. */
  readonly changeCode = async (code: string): Promise<void> => {
    const isNew = code !== this.code;
    this.code = code;
    this.notify();
    if (isNew && !this.isSending) await this.enterCode();
  };

  private async enterCode(): Promise<void> {
    if (this.code.length !== smsCodeLength) return;
    const answer = await this.args.onCodeEntered(this.challengeToken, this.code);
    if (answer !== 'refused' || this.isDisposed) return;
    this.endCountdown();
    this.notify();
  }

  /**
   * Counts to a fixed time, since timers are throttled while the user reads the message in another app. Uses
   * `performance.now()`, since the clock may be set back.
   */
  private startCountdown(passedMs = 0): void {
    clearInterval(this.countdown);
    const end = performance.now() + secondsUntilResend * 1000 - passedMs;
    const update = () => {
      this.secondsLeft = Math.max(0, Math.round((end - performance.now()) / 1000));
      if (this.secondsLeft === 0) clearInterval(this.countdown);
      this.notify();
    };
    this.countdown = setInterval(update, 1000);
    update();
  }

  /** Call when no message will arrive, so that the user can request another code at once. */
  private endCountdown(): void {
    clearInterval(this.countdown);
    this.secondsLeft = 0;
  }
}
