import { areValuesEqual } from '#/data/valueEquality';
import { generateUuid } from '#/platform/random/generateUuid';
import type {
  CampaignDraft,
  CampaignEditorState,
  CampaignGroupDraft,
  PublishedCampaign,
} from './campaignDraft';
import type { FoundCampaign } from './findSentCampaign';

/*
 * An unanswered request may have published the draft. The organiser then corrects it, or writes the next campaign over
 * it.
 */

/** True if title, time and place are the same. Otherwise only the organiser knows whether it is another campaign. */
export const isSameEvent = (first: CampaignDraft, second: CampaignDraft): boolean =>
  areValuesEqual(identify(first), identify(second));

const identify = ({ title, start, location }: CampaignDraft) => [
  title.trim(),
  start,
  location?.name,
];

/** True if the draft changes a field that can't be changed after the campaign is published. */
export const changesFixedFields = (
  written: Pick<PublishedCampaign, 'draft' | 'groups'>,
  sent: PublishedCampaign,
): boolean =>
  !areValuesEqual(pickFixedFields(written.draft), pickFixedFields(sent.draft)) ||
  written.groups.some((group) => {
    const known = sent.groups.find(({ id }) => id === group.id);
    return known && !areValuesEqual(pickFixedGroupFields(group), pickFixedGroupFields(known));
  });

/** Turns the draft into an edit of the campaign that the request has published. Restores what is fixed since then. */
export const toEdit = (
  { draft, groups }: CampaignEditorState,
  { postId, sent }: FoundCampaign,
): Partial<CampaignEditorState> => ({
  mode: 'edit',
  draft: { ...draft, ...pickFixedFields(sent.draft), postId },
  groups: groups.map((group) => {
    const known = sent.groups.find(({ id }) => id === group.id);
    return { ...group, ...(known && pickFixedGroupFields(known)) };
  }),
  published: { ...sent, groups: [] },
  // Another tab may have sent it: its groups are the ones of this draft.
  unanswered: sent,
});

/** Turns the draft into a new campaign. */
export const toNewCampaign = ({
  draft,
  groups,
}: CampaignEditorState): Partial<CampaignEditorState> => ({
  mode: 'create',
  draft: { ...draft, postId: '' },
  groups: groups.map((group) => ({ ...group, id: generateUuid(), isNew: true })),
  published: undefined,
  unanswered: undefined,
});

const pickFixedFields = ({
  questionnaireId,
  requireQuestionnaire,
  standardRefundPolicy,
  refundPreset,
}: CampaignDraft) => ({
  questionnaireId,
  requireQuestionnaire,
  standardRefundPolicy,
  refundPreset,
});

/** The opening time is missing, since it moves with the start. */
const pickFixedGroupFields = ({
  insurancePlanCode,
  requireInsurance,
  refundTerms,
  allowOverbook,
  onePerPerson,
  ticketLimit,
  joinLimit,
  memberGroupIds,
}: CampaignGroupDraft) => ({
  insurancePlanCode,
  requireInsurance,
  refundTerms,
  allowOverbook,
  onePerPerson,
  ticketLimit,
  joinLimit,
  memberGroupIds,
});
