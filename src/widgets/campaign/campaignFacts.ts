import { create } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import { ClubStatisticsRequestSchema } from '#/proto/gen/peltra/club_pb';
import { GetActivityParticipantsSummaryRequestSchema } from '#/proto/gen/peltra/participant_pb';
import { AnswerCache } from './AnswerCache';

/** By club id: how many people have joined its campaigns, and how many have praised them. */
export const clubStatistics = new AnswerCache((clubId) =>
  peltraClient().callClubStatistics(create(ClubStatisticsRequestSchema, { clubId })),
);

/** By post id: who is coming. */
export const participantsSummaries = new AnswerCache((postId) =>
  peltraClient().callGetActivityParticipantsSummary(
    create(GetActivityParticipantsSummaryRequestSchema, {
      choice: { case: 'postId', value: postId },
    }),
  ),
);
