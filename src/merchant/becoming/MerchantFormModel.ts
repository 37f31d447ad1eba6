import { merchantClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { describeRpcError, type ViewState, wrapAsViewState } from '#/data/viewState';
import type { GetMerchantInfoResponse, MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { tellMerchantChange } from './leaveOnboarding';
import { MerchantPapersModel } from './MerchantPapersModel';
import { describeCompany, describePerson, type FormKind, kindOf } from './papers';
import { readRefusal } from './readRefusal';

export class MerchantFormModel extends MerchantPapersModel {
  readonly kind: FormKind;
  /** The URL for signing the contract. Empty when the bank gives none, undefined until the papers are sent. */
  signUrl: string | undefined;
  private readonly readings = this.track(new LoadOrder());

  constructor(private readonly type: MerchantType) {
    const kind = kindOf(type);
    super(kind);
    this.kind = kind;
  }

  /** Returns the reason when the papers are refused. Shows a toast for any other failure. */
  async submit(): Promise<string | undefined> {
    try {
      const { signUrl } = await showLoadingWhile('提交中...', this.whileSubmitting(this.send()));
      this.signUrl = /^https?:/.test(signUrl) ? signUrl : '';
      this.notify();
      return undefined;
    } catch (error) {
      const reason = readRefusal(error);
      if (reason === undefined) showTextToast(describeRpcError(error));
      return reason;
    } finally {
      await tellMerchantChange();
    }
  }

  /** The bank's decision. Undefined when the user has left the page, or when a newer call has begun. */
  async readAccount(): Promise<ViewState<GetMerchantInfoResponse> | undefined> {
    const isNewest = this.readings.begin();
    const account = await wrapAsViewState(merchantClient().callGetMerchantInfo());
    return isNewest() ? account : undefined;
  }

  readonly stopReading = (): void => this.readings.dispose();

  /** Call after a refusal. The input is still there. */
  returnToForm(): void {
    this.signUrl = undefined;
    this.notify();
  }

  private send(): Promise<{ signUrl: string }> {
    const { papers, type, kind } = this;
    // The bank checks the papers before it answers.
    const options = { timeoutMs: onceOnlyTimeoutMs };
    if (kind === 'personal') {
      return merchantClient().callCreateMerchant(describePerson(papers), options);
    }
    const request = describeCompany(papers, type);
    return merchantClient().callCreateIndividualBusinessMerchant(request, options);
  }
}
