import { equals } from '@bufbuild/protobuf';
import { questionnaireClient } from '#/data/clients';
import { Lock } from '#/data/lock';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { requestContext } from '#/data/requestContext';
import { awaitWithRetryPolicy } from '#/data/retry';
import { wrapAsViewState } from '#/data/viewState';
import { type Questionnaire, QuestionnaireSchema } from '#/proto/gen/questionnaire_pb';
import { sendInBackground } from '#/widgets/toast/sendInBackground';
import { AnswerDraft, type AnsweredOrder } from './AnswerDraft';

const sending = new Lock();

/** Sends one after the other, so that the newest answers arrive last. Sends nothing after a log-out. */
function runInOrder(work: () => Promise<void>): Promise<void> {
  const { sessionEnd } = requestContext;
  return sending.run(async () => {
    sessionEnd.throwIfAborted();
    await work();
  });
}

/** For answers that the user gives or corrects after the order. Keeps the draft until the backend has them. */
export async function sendAnswers(
  questionnaire: Questionnaire,
  participantId: string,
): Promise<void> {
  // Open the drafts before the call: another user may have logged in when it ends.
  const draft = new AnswerDraft(questionnaire.id, participantId);
  const next = new AnswerDraft(questionnaire.id, '');
  await runInOrder(() => send(questionnaire, participantId));
  await draft.forget();
  const taken = await next.read();
  if (taken?.takenBy?.participantId === participantId) await next.keep({ ...taken, questionnaire });
}

async function send(questionnaire: Questionnaire, participantId: string): Promise<void> {
  // With a shorter timeout, old answers could arrive after newer ones.
  await questionnaireClient().callUpdateQuestionnaireOfParticipant(
    { questionnaire, participantId },
    { timeoutMs: onceOnlyTimeoutMs },
  );
}

/** Sends answers that were given before the order. */
export async function sendAnswersOfOrder(
  questionnaire: Questionnaire,
  order: AnsweredOrder,
): Promise<void> {
  const draft = await handOver(questionnaire, order);
  await keepSending(() => sendKept(draft, order.participantId));
}

/** Stores the answers for the order that takes them, until they have arrived. */
async function handOver(
  questionnaire: Questionnaire,
  { id, participantId }: AnsweredOrder,
): Promise<AnswerDraft> {
  const draft = new AnswerDraft(questionnaire.id, participantId);
  const next = new AnswerDraft(questionnaire.id, '');
  await draft.keep({ questionnaire, isSubmitted: true });
  const waiting = await next.read();
  // During a slow order, the user may have given other answers for the one after it.
  if (!waiting || equals(QuestionnaireSchema, waiting.questionnaire, questionnaire)) {
    await next.keep({ questionnaire, isSubmitted: false, takenBy: { id, participantId } });
  }
  return draft;
}

/** After a failure, the next start tries again, and the user finds the answers in the questionnaire of the ticket. */
const keepSending = (call: () => Promise<void>) =>
  sendInBackground(call, '报名信息还没有提交，请在票夹里再试一次');

/** For answers that haven't arrived. Another phone may have sent newer ones. */
export async function resendAnswers(questionnaireId: string, participantId: string): Promise<void> {
  const draft = new AnswerDraft(questionnaireId, participantId);
  if (!(await draft.readSubmitted())) return;
  if (await isAnswered(questionnaireId, participantId)) await draft.forgetSubmitted();
  else await sendKept(draft, participantId);
}

function sendKept(draft: AnswerDraft, participantId: string): Promise<void> {
  return runInOrder(async () => {
    // Skip answers that were edited meanwhile: the questionnaire's page sends those.
    const answers = await draft.readSubmitted();
    if (!answers) return;
    await send(answers, participantId);
    await draft.forgetSubmitted();
  });
}

/**
 * Tells whether the user must still answer the questions for an order, for instance since another phone has made it.
 * Sends the answers that they have submitted on this phone.
 */
export async function lacksAnswers(
  questionnaireId: string,
  order: AnsweredOrder,
): Promise<boolean> {
  const { participantId } = order;
  const draft = new AnswerDraft(questionnaireId, participantId);
  const kept = await draft.read();
  const given = kept ?? (await new AnswerDraft(questionnaireId, '').read());
  if (given?.isSubmitted) {
    // They may have failed to arrive during the payment.
    if (!kept) await handOver(given.questionnaire, order);
    void keepSending(() => resendAnswers(questionnaireId, participantId));
    return false;
  }
  if (given?.takenBy?.participantId === participantId) return false;
  const { data: hasArrived } = await wrapAsViewState(
    awaitWithRetryPolicy(() => isAnswered(questionnaireId, participantId), {
      strategy: 'numberOfRetries',
      intervalMs: 200,
    }),
  );
  // If the backend is out of reach, it may have newer answers than these.
  if (hasArrived === false && given && !kept) {
    await draft.keep({ questionnaire: given.questionnaire, isSubmitted: false });
  }
  return !hasArrived;
}

async function isAnswered(questionnaireId: string, participantId: string): Promise<boolean> {
  const choice = { case: 'participantView' as const, value: { participantId } };
  const answer = await questionnaireClient().callGetQuestionnaire({ questionnaireId, choice });
  return answer.isFilled;
}
