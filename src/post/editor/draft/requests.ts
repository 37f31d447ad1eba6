/*
 * Turns the editor's state into the protobuf message that creates a campaign or updates a
 * published one. Both builders take the campaign-wide fields from `buildSharedFields` and each
 * group from `buildRequestGroup`, so the two requests follow the same conversion rules. An update
 * also builds the published groups in the same way and compares the results to find what changed.
 * Nothing is sent from here, and a missing field throws before a request exists.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { AppException } from '#/data/errors';
import { areValuesEqual } from '#/data/valueEquality';
import {
  type CreateCampaignV2Request,
  type CreateCampaignV2Request_Group,
  CreateCampaignV2Request_GroupSchema,
  CreateCampaignV2RequestSchema,
  type UpdatePostRequest,
  UpdatePostRequestSchema,
} from '#/proto/gen/peltra/campaign_editing_pb';
import { CampaignJoinLimit } from '#/proto/gen/peltra/campaign_pb';
import type { CampaignDraft, CampaignEditorState, CampaignGroupDraft } from './campaignDraft';
import { getRefundTerms } from './draftRules';
import { getInsurancePlanCode, isInsured } from './insurance';

/** `findMissing` has checked these fields before, so this fails only after a bug. */
function required<Value>(value: Value | undefined, message: string): Value {
  // Only `undefined` counts as missing, so a price of 0 passes.
  if (value === undefined) throw new AppException(message);
  return value;
}

export function buildCreateRequest(
  state: CampaignEditorState,
  mediaObjectIds: string[],
): CreateCampaignV2Request {
  const { draft, groups, templateKind } = state;
  // `poi` is taken out because the two requests wrap the place differently: `placeChoice` here,
  // `choice` in an update.
  const { poi, ...shared } = buildSharedFields(draft);
  // Hidden questions aren't sent: the quick template doesn't show them, and some clubs may not ask any.
  const hasQuestions = templateKind === 'professional';
  // `title` must follow the spread, or the untrimmed shared title would win.
  return create(CreateCampaignV2RequestSchema, {
    ...shared,
    title: draft.title.trim(),
    mediaObjectIds,
    placeChoice: { case: 'userProvided', value: poi },
    kindChoice: { case: 'normal', value: {} },
    questionnaireId: hasQuestions ? draft.questionnaireId : undefined,
    requireQuestionnaire: hasQuestions && draft.requireQuestionnaire,
    groups: groups.map((group) => buildRequestGroup(state, group)),
  });
}

/** Sends only the groups that differ from the published ones. A new start can also move their deadlines. */
export function buildUpdateRequest(
  state: CampaignEditorState,
  imageObjectIds: string[],
): UpdatePostRequest {
  const published = required(state.published, '没有找到这个活动');
  const { poi, ...shared } = buildSharedFields(state.draft);
  // What was published replaces the current values. The template is set to professional so that
  // `quickRules` can't cover the rules a published group really has.
  const before: CampaignEditorState = { ...state, ...published, templateKind: 'professional' };
  const build = (group: CampaignGroupDraft) => buildRequestGroup(state, group);
  // Compares finished messages, not drafts, so derived values count too. With a refund lead of 24
  // hours, moving the start from Saturday 10:00 to Sunday 10:00 moves `quitDeadline` from Friday
  // to Saturday, and the group is sent although nobody edited it. A group that is gone from the
  // state yields nothing here, as its id goes into `deletedGroupIds`.
  const listChanges = (known: CampaignGroupDraft) => {
    const current = state.groups.find(({ id }) => id === known.id);
    const group = current && build(current);
    const isSame = !group || areValuesEqual(group, buildRequestGroup(before, known));
    return isSame ? [] : [{ id: known.id, group }];
  };
  return create(UpdatePostRequestSchema, {
    id: state.draft.postId,
    postUpdate: { ...shared, imageObjectIds, choice: { case: 'tencent', value: poi } },
    newGroups: state.groups.filter(({ isNew }) => isNew).map(build),
    updates: published.groups.flatMap(listChanges),
    deletedGroupIds: published.groups
      .map(({ id }) => id)
      .filter((id) => state.groups.every((group) => group.id !== id)),
  });
}

function buildSharedFields(draft: CampaignDraft) {
  const { title, content, visibility, furtherTagIds } = draft;
  const tagId = required(draft.tagId, '活动标签不能为空');
  const location = required(draft.location, '集合地点不能为空');
  const { name, address, latitude, longitude } = location;
  // The main tag comes first in `tagIds`. A place with an empty address sends its name instead.
  return {
    title,
    content,
    visibility,
    tagIds: [tagId, ...furtherTagIds],
    startTime: timestampFromDate(required(draft.start, '活动时间不能为空')),
    endTime: timestampFromDate(required(draft.end, '活动时间不能为空')),
    poi: { name, address: address || name, locationGcj02: { latitude, longitude } },
  };
}

export function buildRequestGroup(
  state: CampaignEditorState,
  group: CampaignGroupDraft,
): CreateCampaignV2Request_Group {
  const start = required(state.draft.start, '活动开始时间不能为空');
  const { leadMs, tiers } = required(getRefundTerms(state, group), '退款政策不能为空');
  // The spread order matters: `quickRules` must come after `group` to override it. Sign-up in the
  // quick template stays open until the start.
  const rules =
    state.templateKind === 'easily' ? { ...group, ...quickRules, joinDeadline: start } : group;
  const insurancePlanCode = getInsurancePlanCode(state, group);
  // Prices are kept in hundredths, so 1250 is sent as "12.5". An infinite lead sends no
  // `quitDeadline`, since subtracting it would give an invalid date. `ticketCountLimit` is 0
  // unless the group sells one ticket per person, and insurance can be required only together with
  // a plan that insures.
  return create(CreateCampaignV2Request_GroupSchema, {
    groupName: group.name,
    maxParticipantCount: group.headcount,
    perParticipantPrice: { value: String(required(group.price, '价格不能为空') / 100) },
    quitDeadline:
      leadMs === Infinity ? undefined : timestampFromDate(new Date(start.getTime() - leadMs)),
    refundPolicy: tiers.length > 0 ? { items: [...tiers] } : undefined,
    joinDeadline: timestampFromDate(required(rules.joinDeadline, '报名截止时间不能为空')),
    startJoinTime: rules.startJoinTime && timestampFromDate(rules.startJoinTime),
    allowOverbook: rules.allowOverbook,
    joinLimit: rules.joinLimit,
    clubMemberGroupIds: [...rules.memberGroupIds],
    ticketCountLimit: rules.onePerPerson ? rules.ticketLimit : 0,
    insurancePlanCode,
    requireInsurance: rules.requireInsurance && isInsured(insurancePlanCode),
    forbidTransfer: group.forbidTransfer || undefined,
  });
}

/** Overrides choices from before the switch to the quick template. */
const quickRules = {
  allowOverbook: true,
  onePerPerson: false,
  startJoinTime: undefined,
  joinLimit: CampaignJoinLimit.ALL,
  memberGroupIds: [],
  requireInsurance: false,
};
