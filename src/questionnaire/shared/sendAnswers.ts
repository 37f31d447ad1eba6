import { questionnaireClient } from '#/data/clients';
import { Lock } from '#/data/lock';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { requestContext } from '#/data/requestContext';
import type { Questionnaire } from '#/proto/gen/questionnaire_pb';
import { sendInBackground } from '#/widgets/toast/sendInBackground';
import { AnswerDraft } from './AnswerDraft';

const sending = new Lock();

/** Sends one after the other, so that the newest answers arrive last. Sends nothing after a log-out. */
function runInOrder(work: () => Promise<void>): Promise<void> {
  const { sessionEnd } = requestContext;
  return sending.run(async () => {
    sessionEnd.throwIfAborted();
    await work();
  });
}

/** Keeps the draft until the backend has the answers. */
export const sendAnswers = (questionnaire: Questionnaire, participantId: string): Promise<void> =>
  runInOrder(() => send(questionnaire, participantId));

async function send(questionnaire: Questionnaire, participantId: string): Promise<void> {
  const draft = new AnswerDraft(questionnaire.id, participantId);
  // With a shorter timeout, old answers could arrive after newer ones.
  await questionnaireClient().callUpdateQuestionnaireOfParticipant(
    { questionnaire, participantId },
    { timeoutMs: onceOnlyTimeoutMs },
  );
  await draft.forget();
}

/**
 * Sends answers that were given before the order. If that fails, the user finds them in the questionnaire of the
 * ticket. Resolves with true after a success.
 */
export async function sendAnswersOfOrder(
  questionnaire: Questionnaire,
  participantId: string,
): Promise<boolean> {
  const draft = new AnswerDraft(questionnaire.id, participantId);
  await draft.keep({ questionnaire, isSubmitted: true });
  const attempt = () =>
    runInOrder(async () => {
      // Skip answers that were edited meanwhile: the questionnaire's page sends those.
      if ((await draft.read())?.isSubmitted) await send(questionnaire, participantId);
    });
  return sendInBackground(attempt, '报名信息还没有提交，请在票夹里再试一次');
}
