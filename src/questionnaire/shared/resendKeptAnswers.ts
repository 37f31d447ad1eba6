import { listDraftNames } from '#/data/stores/PersonalDraft';
import { wrapAsViewState } from '#/data/viewState';

/** Call at each log-in. A file of its own, since the start bundle contains it. */
export async function resendKeptAnswers(): Promise<void> {
  for (const name of await listDraftNames('questionnaire_answers')) {
    // `AnswerDraft` builds the names. Without a participant, the answers wait for an order.
    const [questionnaireId = '', participantId] = name.split(' ');
    if (!participantId) continue;
    const resending = import('./sendAnswers').then(({ resendAnswers }) =>
      resendAnswers(questionnaireId, participantId),
    );
    await wrapAsViewState(resending);
  }
}
