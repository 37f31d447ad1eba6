import { InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import type { InsurancePlan } from '#/proto/gen/peltra/identity_pb';
import type { CampaignEditorState, CampaignGroupDraft } from './campaignDraft';

const isPlan = (code: InsurancePlanCode) =>
  code !== InsurancePlanCode.UNSPECIFIED && code !== InsurancePlanCode.WITH_OUT;

/**
 * The plan that a group's row shows and its people get. What was chosen for another time counts while
 * it is offered; nothing chosen means the first plan.
 */
export function getGroupInsurance(
  { insuranceCanApply, insurancePlans }: CampaignEditorState,
  { insurancePlanCode }: CampaignGroupDraft,
): InsurancePlan | undefined {
  if (!insuranceCanApply) return undefined;
  return (
    insurancePlans.find((plan) => plan.insurancePlanCode === insurancePlanCode) ??
    insurancePlans.find((plan) => isPlan(plan.insurancePlanCode))
  );
}
