import { peltraClient } from '#/data/clients';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import type {
  GetInsurancePlanOfCampaignResponse,
  IdentityInfo,
  InsuranceInfo,
} from '#/proto/gen/peltra/identity_pb';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

export interface Insurance {
  plan: GetInsurancePlanOfCampaignResponse;
  participantId: string;
  /** Empty when the backend doesn't know the participant. */
  orderId: string;
  /** None until the insurance has been claimed. */
  policy: InsuranceInfo | undefined;
  /** Whom the policy insures; without one, whom it would insure. */
  claimant: Pick<IdentityInfo, 'id' | 'name'> | undefined;
}

/** One ticket's insurance: whom it covers, or who may claim it. */
export class InsuranceViewModel extends PagedListViewModel<Insurance> {
  /** Without a participant it is about the first ticket that the person has for the campaign. */
  constructor(
    private readonly campaignId: string,
    private readonly participantId: string | undefined,
  ) {
    super();
  }

  override onStart(): void {
    if (this.campaignId) {
      super.onStart();
    } else {
      showTextToast('没有活动分组信息');
      navigation.popOrGoHome();
    }
  }

  protected async load(): Promise<Insurance> {
    const { campaignId, participantId } = this;
    const [{ items }, plan] = await Promise.all([
      peltraClient().callListParticipantStatus({ campaignIds: [campaignId] }),
      peltraClient().callGetInsurancePlanOfCampaign({ campaignId }),
    ]);
    const status = participantId
      ? items.find((item) => item.participantId === participantId)
      : items[0];
    const policy = status?.insuranceInfo?.policyNo ? status.insuranceInfo : undefined;
    return {
      plan,
      participantId: participantId || (status?.participantId ?? ''),
      orderId: status?.orderId ?? '',
      policy,
      claimant: await findClaimant(policy),
    };
  }

  async claim({ claimant, policy, participantId, orderId }: Insurance): Promise<void> {
    if (!claimant) return showTextToast('请先添加被保障人信息');
    if (policy) return showTextToast('已经领取过保险了');
    if (!claimant.id) return showTextToast('没有查找到用户的身份信息');
    const request = { identityId: claimant.id, participantId };
    const answer = await wrapAsViewState(
      peltraClient().callApplyInsurance(request, { timeoutMs: maxOnceOnlyMs }),
    );
    tellChange('order', orderId);
    await this.refreshQuietly();
    // The policy tells of success too: the answer may have been lost.
    const isInsured = answer.state === 'success' || this.viewState.data?.policy;
    if (isInsured) showTextToast('领取成功');
    else await awaitViewStateWithToast(answer);
  }
}

/** Not to know it keeps nobody from seeing the rest. */
async function findClaimant(policy: InsuranceInfo | undefined): Promise<Insurance['claimant']> {
  if (policy) {
    const { policyNo } = policy;
    const { data } = await wrapAsViewState(peltraClient().callQueryInsuranceInfo({ policyNo }));
    return data && { id: '', name: data.name };
  }
  const { data } = await wrapAsViewState(peltraClient().callListIdentityInfos({}));
  return data?.identityInfos[0];
}
