import { merchantClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

export class ChooseIdentityViewModel extends BaseViewModel {
  hasAgreed = false;
  selectedType = MerchantType.UNSPECIFIED;
  /** Of the account that the person may already have asked for. */
  status = MerchantStatus.UNSPECIFIED;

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
    this.status = data?.merchantInfo?.status ?? MerchantStatus.UNSPECIFIED;
    this.notify();
  }
}
