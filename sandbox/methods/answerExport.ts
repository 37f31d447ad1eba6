/*
 * Exports the answers to a post's questionnaire as a spreadsheet for the club's staff. After the
 * checks it goes from the post's groups to their paid tickets, and looks up each ticket's answers
 * by its participation.
 */
import { QuestionnaireService } from '#/proto/gen/questionnaire_pb';
import { ApiError } from '../call.ts';
import { implement } from '../rpc.ts';
import { listPaidTickets } from '../rules/campaigns.ts';
import { writeSpreadsheet } from '../spreadsheet.ts';
import { findPost, listGroups } from './campaignState.ts';
import { checkIsStaff } from './clubs.ts';

export const answerExportMethods = implement(QuestionnaireService, {
  /** One row for each participant of any group. */
  exportQuestionnaire({ questionnaireId, choice }, call) {
    const { database } = call;
    const post = findPost(choice.value?.postId ?? '', call);
    // Comes before the questionnaire is looked up, so others get the same refusal whether it
    // exists or not.
    checkIsStaff(post.clubId, call);
    const questionnaire = database.questionnaires.get(questionnaireId);
    // The questionnaire must be the post's own: access to the post gives no access to other
    // questionnaires.
    if (!questionnaire || post.questionnaireId !== questionnaireId) {
      throw new ApiError(404, 'QUESTIONNAIRE_NOT_FOUND', '没有找到这份问卷');
    }
    const { questions } = questionnaire;
    const rows = listGroups(post, call).flatMap((campaign) =>
      listPaidTickets(campaign, database).map(({ holderId, participationId }) => {
        // Participants without answers keep their row, with blank cells.
        const { answers = {} } = database.answerSheets.get(participationId) ?? {};
        // Follows the order of the questions, as the header does, so the columns match. Lists of
        // pictures become links, one on each line of the cell.
        const cells = questions.map(({ id }) => {
          const answer = answers[id] ?? '';
          if (typeof answer === 'string') return answer;
          return answer.map((pictureId) => call.link(`/objects/${pictureId}`)).join('\n');
        });
        return [database.people.get(holderId)?.nickname ?? '', campaign.groupName, ...cells];
      }),
    );
    return {
      data: writeSpreadsheet([['昵称', '分组', ...questions.map(({ text }) => text)], ...rows]),
    };
  },
});
