import { merchantClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { hideLoadingToast, showLoadingToast } from '#/widgets/toast/toasts';
import { tellMerchantChange } from './leaveOnboarding';
import { MerchantPapersModel } from './MerchantPapersModel';
import { describeIdCard, missingPhotos } from './papers';

const longestReviewMs = 30_000;

/** New photos for an account whose old ones the bank couldn't read. */
export class MerchantImageUpdateModel extends MerchantPapersModel {
  constructor(private readonly type: MerchantType) {
    super('photos');
  }

  /** What to ask for next. The licence is up to the person. */
  get missing(): string | undefined {
    const { portrait, emblem } = this.papers.photos;
    if (!portrait) return missingPhotos.portrait;
    return emblem ? undefined : missingPhotos.emblem;
  }

  /** After a failure the photos are still there, and the person knows why. */
  async submit(): Promise<boolean> {
    const { photos } = this.papers;
    const value = { ...describeIdCard(photos), licenseObjectId: photos.license?.objectId };
    const isBusiness = this.type === MerchantType.INDIVIDUAL_BUSINESS;
    showLoadingToast({ duration: longestReviewMs });
    const answer = await wrapAsViewState(
      merchantClient().callUpdateMerchantImage(
        { choice: { case: isBusiness ? 'individualBusiness' : 'individual', value } },
        { timeoutMs: longestReviewMs },
      ),
    );
    hideLoadingToast();
    await awaitViewStateWithToast(answer, () => Promise.all([this.forget(), tellMerchantChange()]));
    return answer.state === 'success';
  }
}
