import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { areValuesEqual } from '#/data/valueEquality';
import { InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import { type InsurancePlan, InsurancePlanSchema } from '#/proto/gen/peltra/identity_pb';
import type { CampaignEditorState, CampaignGroupDraft } from './campaignDraft';

type InsuranceOffer = Pick<CampaignEditorState, 'insuranceCanApply' | 'insurancePlans'>;

/** Undefined until the campaign has a time and a tag. */
export async function loadInsuranceOffer({
  draft: { start, end, tagId },
  clubId,
}: Pick<CampaignEditorState, 'draft' | 'clubId'>): Promise<InsuranceOffer | undefined> {
  if (!start || !end || tagId === undefined) return undefined;
  const request = {
    tagIds: [tagId],
    startTime: timestampFromDate(start),
    endTime: timestampFromDate(end),
  };
  const { canApply, insurancePlans } = await peltraClient().callGetInsurancePlan(request, {
    clubId,
  });
  const withoutInsurance = create(InsurancePlanSchema, {
    insurancePlanCode: InsurancePlanCode.WITH_OUT,
    insuranceAmount: '自行承担风险',
    title: '无保障',
    originalPrice: '0',
    price: '0',
  });
  return {
    insuranceCanApply: canApply,
    insurancePlans: canApply ? [withoutInsurance, ...insurancePlans] : insurancePlans,
  };
}

type InsuranceState = Pick<
  CampaignEditorState,
  'draft' | 'published' | 'insuranceCanApply' | 'insurancePlans'
>;

export const isInsured = (code: InsurancePlanCode) =>
  code !== InsurancePlanCode.UNSPECIFIED && code !== InsurancePlanCode.WITH_OUT;

/**
 * The plan that the group's row shows and the request sends. If none was chosen, or the chosen one isn't offered any
 * more: the first plan with insurance.
 */
export function getGroupInsurance(
  state: InsuranceState,
  group: CampaignGroupDraft,
): InsurancePlan | undefined {
  const { insuranceCanApply, insurancePlans } = state;
  if (!insuranceCanApply) return undefined;
  const chosen = insurancePlans.find(
    ({ insurancePlanCode }) => insurancePlanCode === group.insurancePlanCode,
  );
  if (chosen || keepsInsurance(state, group)) return chosen;
  return insurancePlans.find(({ insurancePlanCode }) => isInsured(insurancePlanCode));
}

export function getInsurancePlanCode(
  state: InsuranceState,
  group: CampaignGroupDraft,
): InsurancePlanCode {
  if (keepsInsurance(state, group)) return group.insurancePlanCode;
  return getGroupInsurance(state, group)?.insurancePlanCode ?? InsurancePlanCode.WITH_OUT;
}

/** True if a new price is lower than the insurance: the organiser pays the difference. */
export const paysForInsurance = (state: CampaignEditorState): boolean =>
  state.groups.some((group) => {
    const known = state.published?.groups.find(({ id }) => id === group.id);
    const plan = group.price !== known?.price && getGroupInsurance(state, group);
    return plan && Math.round(Number(plan.price) * 100) > (group.price ?? 0);
  });

/** True if a new time or tag ends the insurance of a published group, also for those who have signed up. */
export const endsInsurance = (state: CampaignEditorState): boolean =>
  state.groups.some(
    (group) =>
      !group.isNew &&
      isInsured(group.insurancePlanCode) &&
      !isInsured(getInsurancePlanCode(state, group)),
  );

/** A published group keeps its insurance until the campaign's time or tag changes. */
function keepsInsurance({ draft, published }: InsuranceState, { isNew }: CampaignGroupDraft) {
  if (isNew || !published) return false;
  const { start, end, tagId } = published.draft;
  return areValuesEqual([start, end, tagId], [draft.start, draft.end, draft.tagId]);
}
