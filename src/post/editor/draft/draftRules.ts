import type { ClubEdition } from '#/club/shared/clubEdition';
import { areValuesEqual } from '#/data/valueEquality';
import { CampaignJoinLimit, CampaignVisibility } from '#/proto/gen/peltra/campaign_pb';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { toChineseNumeral } from '#/widgets/format/numbers';
import type { MediaUploadEntry } from '#/widgets/upload/MediaUploadListModel';
import { checkProfessionalTemplate } from '../groups/gates';
import {
  type CampaignEditorState,
  type CampaignGroupDraft,
  type CampaignTemplateKind,
  newCampaignGroup,
} from './campaignDraft';
import { getGroupInsurance } from './insurance';
import {
  describeRefundTerms,
  quickRefundTerms,
  type RefundChoice,
  type RefundTerms,
  termsOfPreset,
  termsOfStandardPolicy,
} from './refundPolicies';

type WrittenCampaign = Pick<CampaignEditorState, 'draft' | 'groups'>;

/** The quick template if it covers all settings of the campaign, otherwise the professional one. */
export function findTemplateKind({ draft, groups }: WrittenCampaign): CampaignTemplateKind {
  const isQuick = (group: CampaignGroupDraft) =>
    group.allowOverbook &&
    !group.onePerPerson &&
    !group.startJoinTime &&
    !group.requireInsurance &&
    group.joinLimit === CampaignJoinLimit.ALL &&
    (!group.joinDeadline || !draft.start || areValuesEqual(group.joinDeadline, draft.start)) &&
    (!group.refundTerms || areValuesEqual(group.refundTerms, quickRefundTerms));
  const isOpenToAll = draft.visibility === CampaignVisibility.ALL_USERS && !draft.questionnaireId;
  const hasQuickRefund =
    !draft.standardRefundPolicy && (!draft.refundPreset || draft.refundPreset.hours === 24);
  return isOpenToAll && hasQuickRefund && groups.every(isQuick) ? 'easily' : 'professional';
}

/** The template for a copy: the one that fits the source, or the quick one if the club can't use the other. */
export function chooseTemplateKind(
  source: WrittenCampaign,
  clubStatus: ClubStatus,
  edition: ClubEdition | undefined,
): CampaignTemplateKind {
  const isLocked = edition && checkProfessionalTemplate(edition, clubStatus) !== 'open';
  return isLocked || clubStatus === ClubStatus.PRE_SET ? 'easily' : findTemplateKind(source);
}

/** Undefined until the organiser has chosen a refund rule. */
export function getRefundTerms(
  { templateKind, draft }: Pick<CampaignEditorState, 'templateKind' | 'draft'>,
  { refundTerms }: CampaignGroupDraft,
): RefundTerms | undefined {
  if (templateKind === 'easily') return quickRefundTerms;
  if (refundTerms) return refundTerms;
  if (draft.standardRefundPolicy) return termsOfStandardPolicy(draft.standardRefundPolicy);
  return draft.refundPreset && termsOfPreset(draft.refundPreset);
}

/** Sets one refund rule for all groups. Without a `choice`, it clears the rule. */
export function chooseRefund({ draft, groups }: WrittenCampaign, choice?: RefundChoice) {
  const none = { standardRefundPolicy: undefined, refundPreset: undefined };
  return {
    draft: { ...draft, ...none, ...choice },
    groups: groups.map((group) => ({ ...group, refundTerms: undefined })),
  };
}

export function describeRefund(state: CampaignEditorState): string {
  const [first, ...others] = state.groups.map((group) => getRefundTerms(state, group));
  if (!first) return '';
  const isCommon = others.every((terms) => areValuesEqual(terms, first));
  return isCommon ? describeRefundTerms(first) : '各分组不同';
}

/**
 * Adds a group with the insurance and the deadline of the first one, since not all clubs may choose these. Copies its
 * refund rule, too, if the editor doesn't offer that rule.
 */
export function addGroup(state: CampaignEditorState): readonly CampaignGroupDraft[] {
  const groups = nameUnnamedGroups(state.groups);
  const [first] = groups;
  const group = newCampaignGroup(nameNextGroup(groups));
  const { insurancePlanCode = group.insurancePlanCode } =
    (first && getGroupInsurance(state, first)) ?? {};
  const { refundTerms, joinDeadline } = first ?? {};
  return [...groups, { ...group, insurancePlanCode, refundTerms, joinDeadline }];
}

/** Numbers groups by their place, and skips names that are in use. */
export function nameNextGroup(groups: readonly CampaignGroupDraft[]): string {
  const names = groups.map(({ name }) => name);
  let place = groups.length + 1;
  while (names.includes(nameGroup(place))) place++;
  return nameGroup(place);
}

/** A single group may have no name, but is shown with one. Call it before there are several. */
export const nameUnnamedGroups = (groups: readonly CampaignGroupDraft[]) =>
  groups.map((group, index) =>
    group.name.trim() ? group : { ...group, name: nameGroup(index + 1) },
  );

const nameGroup = (place: number) => `第${toChineseNumeral(place)}组`;

/**
 * Keeps sign-up deadlines valid after a change of the start. A deadline after the new start, or equal to the old one,
 * moves by the same distance. If that isn't between now and the new start, the start becomes the deadline.
 */
export function moveDeadlines(
  groups: readonly CampaignGroupDraft[],
  from: Date | undefined,
  to: Date,
  now: Date,
): readonly CampaignGroupDraft[] {
  const distance = to.getTime() - (from ?? to).getTime();
  const move = (time: Date) => new Date(time.getTime() + distance);
  return groups.map((group) => {
    const { joinDeadline, startJoinTime } = group;
    if (!joinDeadline || (joinDeadline <= to && !areValuesEqual(joinDeadline, from))) return group;
    const moved = move(joinDeadline);
    const deadline = moved > now && moved < to ? moved : to;
    const opensTooLate = startJoinTime && startJoinTime > deadline;
    return {
      ...group,
      joinDeadline: deadline,
      startJoinTime: opensTooLate ? move(startJoinTime) : startJoinTime,
    };
  });
}

/** The first problem that prevents publishing, as text for the organiser. */
export function findMissing(
  state: CampaignEditorState,
  media: readonly Pick<MediaUploadEntry, 'status'>[],
): string | undefined {
  const { draft, groups, templateKind } = state;
  if (media.length === 0) return '请至少上传一张图片';
  if (media.some(({ status }) => status === 'uploading')) return '图片还在上传，请稍等';
  if (media.some(({ status }) => status === 'failed')) return '有图片没有上传成功，请重试或删除';
  if (!draft.title.trim()) return '请填写活动标题';
  if (!draft.content.trim()) return '请填写活动内容';
  if (draft.tagId === undefined) return '请选择活动标签';
  if (!draft.location) return '请选择集合地点';
  if (!draft.start || !draft.end) return '请选择活动时间';
  if (groups.some((group) => !getRefundTerms(state, group))) return '请选择退款政策';
  if (groups.length === 0) return '请至少创建一个分组';
  for (const [index, group] of groups.entries()) {
    const label = groups.length > 1 ? `${group.name.trim() || nameGroup(index + 1)}：` : '';
    const missing = findMissingOfGroup(group, templateKind, label);
    if (missing) return missing;
  }
  return undefined;
}

function findMissingOfGroup(
  { headcount, price, joinDeadline, startJoinTime, name }: CampaignGroupDraft,
  templateKind: CampaignTemplateKind,
  /** Empty for the only group, which needs no name. */
  label: string,
): string | undefined {
  if (headcount < 1) return '人数不能为0';
  if (price === undefined) return '价格不能为空';
  // The quick template sends neither of these times.
  if (templateKind === 'professional') {
    if (!joinDeadline) return `${label}请选择报名截止时间`;
    if (startJoinTime && joinDeadline < startJoinTime) {
      return '定时报名时间不能晚于报名截止时间';
    }
  }
  return label && !name.trim() ? '分组名称不能为空' : undefined;
}

/** Almost a day. A deadline this long before the start may be a mistake, so the app asks for confirmation. */
const earlyDeadlineMs = 86_300_000;

export function hasEarlyDeadline({ templateKind, draft, groups }: CampaignEditorState): boolean {
  const start = draft.start?.getTime() ?? 0;
  return (
    templateKind === 'professional' &&
    groups.some(
      ({ joinDeadline }) => joinDeadline && start - joinDeadline.getTime() >= earlyDeadlineMs,
    )
  );
}

/** True if the quick template drops rules for joining: those of a copied campaign, for instance. */
export const dropsJoinRules = ({ templateKind, draft, groups }: CampaignEditorState): boolean =>
  templateKind === 'easily' &&
  (Boolean(draft.questionnaireId) ||
    groups.some(
      ({ joinLimit, startJoinTime, onePerPerson }) =>
        // Campaigns from before there were limits have 0.
        joinLimit > CampaignJoinLimit.ALL || startJoinTime || onePerPerson,
    ));
