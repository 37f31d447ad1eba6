import { questionnaireClient } from '#/data/clients';
import { Lock } from '#/data/lock';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { requestContext } from '#/data/requestContext';
import type { Questionnaire } from '#/proto/gen/questionnaire_pb';
import { sendInBackground } from '#/widgets/toast/sendInBackground';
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
  // Answers that were given up too early could still arrive after newer ones.
  await questionnaireClient().callUpdateQuestionnaireOfParticipant(
    { questionnaire, participantId },
    { timeoutMs: maxOnceOnlyMs },
  );
  await draft.forget();
}

/**
 * For answers that were given before there was an order. What can't be sent is found again in the
 * questionnaire of the ticket.
 */
export async function sendAnswersOfOrder(
  questionnaire: Questionnaire,
  participantId: string,
): Promise<void> {
  const draft = new AnswerDraft(questionnaire.id, participantId);
  await draft.keep({ questionnaire, isSubmitted: true });
  await new AnswerDraft(questionnaire.id, '').forget();
  const attempt = () =>
    takeTurn(async () => {
      // Whoever has changed them since sends them from the questionnaire's page.
      if ((await draft.read())?.isSubmitted) await send(questionnaire, participantId);
    });
  await sendInBackground(attempt, '报名信息还没有提交，请在票夹里再试一次');
}
