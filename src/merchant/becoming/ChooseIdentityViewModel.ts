import { merchantClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

export class ChooseIdentityViewModel extends BaseViewModel {
  hasAgreed = false;
  selectedType = MerchantType.UNSPECIFIED;
  /** The status of an earlier application, if there is one. */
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

  /** Ignores a failure: the user can apply anyway, and the bank refuses a needless application. */
  async readAccount(): Promise<void> {
    const { data } = await wrapAsViewState(merchantClient().callGetMerchantInfo());
    this.status = data?.merchantInfo?.status ?? MerchantStatus.UNSPECIFIED;
    this.notify();
  }
}
