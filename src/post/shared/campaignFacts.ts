import { peltraClient } from '#/data/clients';
import { followChanges } from '#/services/changes';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';
import { getClubLatestCampaign } from './campaignQueries';

/** By club id: how many people have joined its campaigns, and how many have praised them. */
export const clubStatistics = new AnswerCache((clubId) =>
  peltraClient().callClubStatistics({ clubId }),
);

/** By post id: who is coming. */
export const participantsSummaries = new AnswerCache((postId) =>
  peltraClient().callGetActivityParticipantsSummary({
    choice: { case: 'postId', value: postId },
  }),
);

/** By club id: what people can join next with it. */
export const clubLatestCampaigns = new AnswerCache(getClubLatestCampaign);

followChanges(({ subject, id }) => {
  if (subject === 'campaign') participantsSummaries.forget(id);
  if (subject === 'club') clubStatistics.forget(id);
  // Whose faces and places these are, only the backend knows.
  if (subject === 'order' || subject === 'person') participantsSummaries.refresh();
  clubLatestCampaigns.refresh();
});
