import { merchantClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

export class ChooseIdentityViewModel extends BaseViewModel {
  hasAgreed = false;
  selectedType = MerchantType.UNSPECIFIED;
  /** Papers are in already, and wait for a signature or for the bank. */
  isWaiting = false;

  override onStart(): void {
    void this.readAccount();
  }

  readonly agree = (hasAgreed: boolean): void => {
    this.hasAgreed = hasAgreed;
    this.notify();
  };

  select(type: MerchantType): void {
    this.selectedType = type;
    this.notify();
  }

  /** Whoever can't be told begins anew, and the bank says if that isn't needed. */
  async readAccount(): Promise<void> {
    const { data } = await wrapAsViewState(merchantClient().callGetMerchantInfo());
    this.isWaiting = data?.merchantInfo?.status === MerchantStatus.WAITING_SIGN;
    this.notify();
  }
}
