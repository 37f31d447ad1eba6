import { peltraClient } from '#/data/clients';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { listCampaignDetails } from '#/post/shared/campaignQueries';
import type {
  GetInsurancePlanOfCampaignResponse,
  IdentityInfo,
  InsuranceInfo,
} from '#/proto/gen/peltra/identity_pb';
import type { ParticipantStatus } from '#/proto/gen/peltra/order_pb';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { chooseClaimant } from './chooseClaimant';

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
  isClaiming = false;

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
    const [tickets, plan] = await Promise.all([
      listTicketsOfAllGroups(campaignId),
      peltraClient().callGetInsurancePlanOfCampaign({ campaignId }),
    ]);
    const status = tickets.find((ticket) =>
      participantId ? ticket.participantId === participantId : ticket.campaignId === campaignId,
    );
    const policy = status?.insuranceInfo?.policyNo ? status.insuranceInfo : undefined;
    const otherPolicyNos = tickets.flatMap((ticket) =>
      ticket === status ? [] : ticket.insuranceInfo?.policyNo || [],
    );
    return {
      plan,
      participantId: participantId || (status?.participantId ?? ''),
      orderId: status?.orderId ?? '',
      policy,
      claimant: await (policy ? findInsured(policy) : proposeClaimant(otherPolicyNos)),
    };
  }

  async claim({ claimant, policy, participantId, orderId }: Insurance): Promise<void> {
    if (!claimant) return showTextToast('请先添加被保障人信息');
    if (policy) return showTextToast('已经领取过保险了');
    if (!claimant.id) return showTextToast('没有查找到用户的身份信息');
    const request = { identityId: claimant.id, participantId };
    const call = peltraClient().callApplyInsurance(request, { timeoutMs: maxOnceOnlyMs });
    this.setClaiming(true);
    const answer = await showLoadingWhile('领取中…', wrapAsViewState(call));
    tellChange('order', orderId);
    await this.refreshQuietly();
    this.setClaiming(false);
    // The policy tells of success too: the answer may have been lost.
    const isInsured = answer.state === 'success' || this.viewState.data?.policy;
    if (isInsured) showTextToast('领取成功');
    else await awaitViewStateWithToast(answer);
  }

  private setClaiming(isClaiming: boolean): void {
    this.isClaiming = isClaiming;
    this.notify();
  }
}

/** Nobody needs a second insurance for another group of the same campaign. */
async function listTicketsOfAllGroups(campaignId: string): Promise<ParticipantStatus[]> {
  const { details } = await listCampaignDetails({ campaignId });
  const campaignIds = details.flatMap(({ campaignInfo }) => campaignInfo?.id ?? []);
  return (await peltraClient().callListParticipantStatus({ campaignIds })).items;
}

const queryPolicy = (policyNo: string) =>
  wrapAsViewState(peltraClient().callQueryInsuranceInfo({ policyNo }));

/** Not to know it keeps nobody from seeing the rest. */
async function findInsured({ policyNo }: InsuranceInfo): Promise<Insurance['claimant']> {
  const { data } = await queryPolicy(policyNo);
  return data && { id: '', name: data.name };
}

/** Nobody while it isn't known whom the other tickets insure: one person could be insured twice. */
async function proposeClaimant(otherPolicyNos: string[]): Promise<Insurance['claimant']> {
  const [identities, ...answers] = await Promise.all([
    wrapAsViewState(peltraClient().callListIdentityInfos({})),
    ...otherPolicyNos.map(queryPolicy),
  ]);
  const insured = answers.flatMap(({ data }) => data ?? []);
  if (!identities.data || insured.length < answers.length) return undefined;
  return chooseClaimant(identities.data.identityInfos, insured);
}
