import { peltraClient } from '#/data/clients';
import { isRefusal } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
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
import type { IdentityDocument } from './identityInput';

export interface Insurance {
  plan: GetInsurancePlanOfCampaignResponse;
  participantId: string;
  /** Empty if the backend doesn't know the participant. */
  orderId: string;
  /** Undefined until the insurance is claimed. */
  policy: InsuranceInfo | undefined;
  /** False with a policy, and when it is too late: the ticket was used or refunded, or the campaign has begun. */
  isClaimable: boolean;
  /** The insured person. Before the claim, the proposed one. */
  claimant: Pick<IdentityInfo, 'id' | 'name'> | undefined;
}

/** The insurance of one ticket: the insured person, or a proposal for the claim. */
export class InsuranceViewModel extends PagedListViewModel<Insurance> {
  isClaiming = false;

  /** Without a `participantId`, shows the user's first ticket for the campaign. */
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
      isClaimable: !policy && (status?.isInsuranceAvailable ?? false),
      claimant: await (policy ? findInsured(policy) : proposeClaimant(otherPolicyNos)),
    };
  }

  async claim({ claimant, policy, participantId, orderId }: Insurance): Promise<void> {
    if (!claimant) return showTextToast('请先添加被保障人信息');
    if (policy) return showTextToast('已经领取过保险了');
    if (!claimant.id) return showTextToast('没有查找到用户的身份信息');
    const request = { identityId: claimant.id, participantId };
    const call = peltraClient().callApplyInsurance(request, { timeoutMs: onceOnlyTimeoutMs });
    this.setClaiming(true);
    const answer = await showLoadingWhile('领取中…', wrapAsViewState(call));
    tellChange('order', orderId);
    await this.refreshQuietly();
    this.setClaiming(false);
    // The answer may have been lost, so check the policy, too.
    const isInsured = answer.state === 'success' || this.viewState.data?.policy;
    if (isInsured) showTextToast('领取成功');
    else await awaitViewStateWithToast(answer);
  }

  /** Insures the person of the form. */
  async insure(choice: IdentityDocument): Promise<void> {
    const { participantId, policy } = this.viewState.data ?? {};
    try {
      const options = { timeoutMs: onceOnlyTimeoutMs };
      await peltraClient().callUpdateIdentityInfo({ participantId, choice }, options);
    } catch (error) {
      if (isRefusal(error)) throw error;
      // The answer may have been lost. A second try would buy a second policy.
      await this.refreshQuietly();
      if (this.viewState.data?.policy?.policyNo === policy?.policyNo) throw error;
    }
  }

  private setClaiming(isClaiming: boolean): void {
    this.isClaiming = isClaiming;
    this.notify();
  }
}

/** Includes all groups of the campaign, since a person needs only one insurance for it. */
async function listTicketsOfAllGroups(campaignId: string): Promise<ParticipantStatus[]> {
  const { details } = await listCampaignDetails({ campaignId });
  const campaignIds = details.flatMap(({ campaignInfo }) => campaignInfo?.id ?? []);
  return (await peltraClient().callListParticipantStatus({ campaignIds })).items;
}

const queryPolicy = (policyNo: string) =>
  wrapAsViewState(peltraClient().callQueryInsuranceInfo({ policyNo }));

/** Returns undefined after a failure, so that the rest of the page is still shown. */
async function findInsured({ policyNo }: InsuranceInfo): Promise<Insurance['claimant']> {
  const { data } = await queryPolicy(policyNo);
  return data && { id: '', name: data.name };
}

/** Proposes no one unless the insured persons of all other tickets are known: one person could be insured twice. */
async function proposeClaimant(otherPolicyNos: string[]): Promise<Insurance['claimant']> {
  const [identities, ...answers] = await Promise.all([
    wrapAsViewState(peltraClient().callListIdentityInfos({})),
    ...otherPolicyNos.map(queryPolicy),
  ]);
  const insured = answers.flatMap(({ data }) => data ?? []);
  if (!identities.data || insured.length < answers.length) return undefined;
  return chooseClaimant(identities.data.identityInfos, insured);
}
