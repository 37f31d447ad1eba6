import { areValuesEqual } from '#/data/valueEquality';
import { generateUuid } from '#/platform/random/generateUuid';
import type { CampaignDraft, CampaignEditorState } from './campaignDraft';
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

/** True if the draft changes what is fixed since the request has published it. */
export const changesFixedFields = (draft: CampaignDraft, sent: CampaignDraft): boolean =>
  !areValuesEqual(pickFixedFields(draft), pickFixedFields(sent));

/** Turns the draft into an edit of the campaign that the request has published. */
export const toEdit = (
  { draft }: CampaignEditorState,
  { postId, sent }: FoundCampaign,
): Partial<CampaignEditorState> => ({
  mode: 'edit',
  draft: { ...draft, ...pickFixedFields(sent.draft), postId },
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
