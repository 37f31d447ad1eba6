import { questionnaireClient } from '#/data/clients';
import { Lock } from '#/data/lock';
import { requestContext } from '#/data/requestContext';
import { awaitWithRetryPolicy } from '#/data/retry';
import { wrapAsViewState } from '#/data/viewState';
import type { Questionnaire } from '#/proto/gen/questionnaire_pb';
import { showTextToast } from '#/widgets/toast/toasts';
import { AnswerDraft } from './AnswerDraft';

const sending = new Lock();

/** What is sent last must arrive last, and nothing goes out for somebody who has left meanwhile. */
function takeTurn(work: () => Promise<void>): Promise<void> {
  const { sessionEnd } = requestContext;
  return sending.run(async () => {
    sessionEnd.throwIfAborted();
    await work();
  });
}

/** The answers stay on the phone until the backend has them. */
export const sendAnswers = (questionnaire: Questionnaire, participantId: string): Promise<void> =>
  takeTurn(() => send(questionnaire, participantId));

async function send(questionnaire: Questionnaire, participantId: string): Promise<void> {
  const draft = new AnswerDraft(questionnaire.id, participantId);
  await questionnaireClient().callUpdateQuestionnaireOfParticipant({
    questionnaire,
    participantId,
  });
  await draft.forget();
}

/**
 * For answers that were given before there was an order. Nobody needs to wait: it tries for a while, and
 * what can't be sent is found again in the questionnaire of the ticket. Tells whether they arrived.
 */
export async function sendAnswersOfOrder(
  questionnaire: Questionnaire,
  participantId: string,
): Promise<boolean> {
  const draft = new AnswerDraft(questionnaire.id, participantId);
  await draft.keep({ questionnaire, isSubmitted: true });
  await new AnswerDraft(questionnaire.id, '').forget();
  const attempt = () =>
    takeTurn(async () => {
      // Whoever has changed them since sends them from the questionnaire's page.
      if ((await draft.read())?.isSubmitted) await send(questionnaire, participantId);
    });
  const outcome = await wrapAsViewState(
    awaitWithRetryPolicy(attempt, { strategy: 'timeOut', intervalMs: 2000 }),
  );
  if (outcome.state === 'failed') showTextToast('报名信息还没有提交，请在票夹里再试一次');
  return outcome.state === 'success';
}
