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
  /** True from the beginning, unless the message is out already: the field is there before the start. */
  isSending: boolean;
  private challengeToken: string;
  private countdown: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly args: SmsVerifyArgs) {
    super();
    this.isSending = !args.sent;
    this.challengeToken = args.sent?.challengeToken ?? '';
    this.track(() => clearInterval(this.countdown));
  }

  /** True since the backend has sent a first code, which stays good when another one can't be sent. */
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
    // The message may come before the answer: what was typed meanwhile is its code.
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

  /** Four digits go off at once, and once only, however often the field reports them. */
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
   * Counts towards a moment: timers rest while the person reads the message in another app. The time
   * of day may be set back meanwhile.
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

  /** No message is on its way: the person may ask again at once. */
  private endCountdown(): void {
    clearInterval(this.countdown);
    this.secondsLeft = 0;
  }
}
