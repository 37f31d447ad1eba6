import { peltraClient } from '#/data/clients';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { wrapAsViewState } from '#/data/viewState';
import { dialNumber } from '#/platform/phone/dialNumber';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

const callerNumberKey = '_KeyCallTelNumber';

export interface ContactTarget {
  userId: string;
  campaignId: string;
  clubId: string;
}

/** Connects an organiser and a participant without telling them each other's number. */
export class PrivacyCallViewModel extends BaseViewModel {
  /** The number that the organiser calls from; undefined until it is known. */
  callerNumber: string | undefined;
  /** The relay number that reaches the participant; empty before the first call. */
  privacyNumber = '';
  private isBinding = false;

  constructor(private readonly target: ContactTarget) {
    super();
  }

  override onStart(): void {
    void this.findCallerNumber();
  }

  /** Ignores taps while a number is being requested. */
  readonly call = async (): Promise<void> => {
    if (this.isBinding) return;
    this.isBinding = true;
    const { clubId, ...target } = this.target;
    const binding = await wrapAsViewState(
      peltraClient().callBindPrivacyNumber(
        { ...target, callerPhone: this.readCallerPhone() },
        { clubId },
      ),
    );
    this.isBinding = false;
    // The user has closed the sheet: don't call.
    if (this.isDisposed) return;
    if (binding.state !== 'success') {
      showTextToast(binding.message || '暂时无法联系用户');
      return;
    }
    const { privacyNumber } = binding.data;
    if (!dialNumber(privacyNumber)) {
      showTextToast('暂时无法联系用户');
      return;
    }
    this.privacyNumber = privacyNumber;
    this.notify();
  };

  readonly callFrom = async (number: string): Promise<void> => {
    this.callerNumber = number;
    this.notify();
    void userKeyValueCache.putKeyValue(callerNumberKey, number);
    await this.call();
  };

  private async findCallerNumber(): Promise<void> {
    const number =
      (await userKeyValueCache.readKeyValueString(callerNumberKey)) || (await readOwn());
    this.callerNumber ??= number.replaceAll('-', '');
    this.notify();
  }

  /** Empty if the phone knows only the masked number: the backend then uses the person's own. */
  private readCallerPhone(): string {
    const { callerNumber = '' } = this;
    return callerNumber.includes('*') ? '' : callerNumber;
  }
}

async function readOwn(): Promise<string> {
  const { data } = await wrapAsViewState(peltraClient().callGetProfileV2());
  return data?.maskedCellphone ?? '';
}
