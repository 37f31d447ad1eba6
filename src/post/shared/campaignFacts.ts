import { peltraClient } from '#/data/clients';
import { followChanges } from '#/services/changes';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';
import { getClubLatestCampaign } from './campaignQueries';

/** By club id: how many people have joined or praised its campaigns. */
export const clubStatistics = new AnswerCache((clubId) =>
  peltraClient().callClubStatistics({ clubId }),
);

/** By post id: the participants. */
export const participantsSummaries = new AnswerCache((postId) =>
  peltraClient().callGetActivityParticipantsSummary({
    choice: { case: 'postId', value: postId },
  }),
);

/** By club id: the next campaign that people can join. */
export const clubLatestCampaigns = new AnswerCache(getClubLatestCampaign);

followChanges(({ subject, id }) => {
  if (subject === 'campaign') participantsSummaries.forget(id);
  if (subject === 'club') clubStatistics.forget(id);
  // These changes don't name a post, so all summaries may be outdated.
  if (subject === 'order' || subject === 'person') participantsSummaries.refresh();
  clubLatestCampaigns.refresh();
});
