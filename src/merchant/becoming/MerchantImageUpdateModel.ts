import { merchantClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { tellMerchantChange } from './leaveOnboarding';
import { MerchantPapersModel } from './MerchantPapersModel';
import { describeIdCard, missingPhotos } from './papers';

/** In these states the bank has the photos. */
const statusesWithPhotos: readonly (MerchantStatus | undefined)[] = [
  MerchantStatus.WAITING_SIGN,
  MerchantStatus.NORMAL,
];

/** Replaces photos that the bank couldn't read. */
export class MerchantImageUpdateModel extends MerchantPapersModel {
  constructor(private readonly type: MerchantType) {
    super('photos');
  }

  /** What to ask for next. The licence is optional. */
  get missing(): string | undefined {
    const { portrait, emblem } = this.papers.photos;
    if (!portrait) return missingPhotos.portrait;
    return emblem ? undefined : missingPhotos.emblem;
  }

  /** A failure shows a toast and keeps the photos. */
  async submit(): Promise<boolean> {
    const sending = showLoadingWhile('用力加载中...', wrapAsViewState(this.send()));
    const { state } = await awaitViewStateWithToast(sending, () => this.forget());
    await tellMerchantChange();
    return state === 'success';
  }

  private async send(): Promise<void> {
    const { photos } = this.papers;
    const value = { ...describeIdCard(photos), licenseObjectId: photos.license?.objectId };
    const isBusiness = this.type === MerchantType.INDIVIDUAL_BUSINESS;
    try {
      await merchantClient().callUpdateMerchantImage(
        { choice: { case: isBusiness ? 'individualBusiness' : 'individual', value } },
        { timeoutMs: onceOnlyTimeoutMs },
      );
    } catch (error) {
      // The answer may have been lost after a success, and the bank refuses a second set of photos.
      const { merchantInfo } = await merchantClient().callGetMerchantInfo();
      if (!statusesWithPhotos.includes(merchantInfo?.status)) throw error;
    }
  }
}
