import 'fake-indexeddb/auto';
import { create, fromBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { forgetPlainDrafts } from '#/data/stores/PersonalDraft';
import {
  QuestionnaireSchema,
  UpdateQuestionnaireOfParticipantRequestSchema,
} from '#/proto/gen/questionnaire_pb';
import { getToastState } from '#/widgets/toast/toasts';
import { AnswerDraft } from './AnswerDraft';
import { sendAnswers, sendAnswersOfOrder } from './sendAnswers';

/** The answers that have arrived at the backend. */
let received: [participantId: string, answer: string][];
let isReachable: boolean;

beforeEach(async () => {
  received = [];
  isReachable = true;
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    if (!isReachable) throw new TypeError('Failed to fetch');
    const request = fromBinary(UpdateQuestionnaireOfParticipantRequestSchema, body as Uint8Array);
    const choice = request.questionnaire?.fields[0]?.choice;
    received.push([request.participantId, choice?.case === 'text' ? choice.value.answer : '']);
    return new Response(new Uint8Array());
  });
  requestContext.initRequestContext('http://peltra.test/api/');
  requestContext.setApiToken('token');
  await userKeyValueCache.openKeyValueBox('u1');
  forgetPlainDrafts();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const answerWith = (answer: string) =>
  create(QuestionnaireSchema, {
    id: 'q',
    fields: [{ questionId: 'name', choice: { case: 'text', value: { answer } } }],
  });

async function readAnswer(participantId: string): Promise<string | undefined> {
  const kept = await new AnswerDraft('q', participantId).read();
  const choice = kept?.questionnaire.fields[0]?.choice;
  return choice?.case === 'text' ? choice.value.answer : undefined;
}

const keep = (participantId: string, answer: string) =>
  new AnswerDraft('q', participantId).keep({
    questionnaire: answerWith(answer),
    isSubmitted: false,
  });

it('keeps the answers for each participant until they are sent or the user logs out', async () => {
  await Promise.all([keep('', '下一单'), keep('p1', '小鱼'), keep('p2', '小虾')]);
  isReachable = false;
  await expect(sendAnswers(answerWith('小鱼'), 'p1')).rejects.toThrow();
  expect(await readAnswer('p1')).toBe('小鱼');

  isReachable = true;
  await sendAnswers(answerWith('小鱼'), 'p1');
  expect(received).toEqual([['p1', '小鱼']]);
  expect([await readAnswer(''), await readAnswer('p1'), await readAnswer('p2')]).toEqual([
    '下一单',
    undefined,
    '小虾',
  ]);

  await userKeyValueCache.openKeyValueBox('u2');
  expect(await readAnswer('p2')).toBeUndefined();
  await userKeyValueCache.openKeyValueBox('u1');
  forgetPlainDrafts();
  expect(await readAnswer('p2')).toBeUndefined();
});

it('retries to send answers from before the order, then refers to the ticket', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await keep('', '小鱼');
  isReachable = false;
  const outcome = sendAnswersOfOrder(answerWith('小鱼'), 'p1');
  await vi.waitFor(async () => expect(await readAnswer('p1')).toBe('小鱼'));
  isReachable = true;
  await vi.advanceTimersByTimeAsync(4000);
  expect(await outcome).toBe(true);
  expect(received).toEqual([['p1', '小鱼']]);
  expect([await readAnswer(''), await readAnswer('p1')]).toEqual(['小鱼', undefined]);

  isReachable = false;
  const failure = sendAnswersOfOrder(answerWith('小虾'), 'p2');
  await vi.waitFor(async () => {
    await vi.advanceTimersByTimeAsync(2000);
    expect(getToastState().toast?.text).toContain('票夹');
  });
  expect(await failure).toBe(false);
  expect(await readAnswer('p2')).toBe('小虾');
});

it('never sends old answers after newer ones', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  isReachable = false;
  const old = sendAnswersOfOrder(answerWith('旧'), 'p1');
  await vi.waitFor(async () => expect(await readAnswer('p1')).toBe('旧'));
  await keep('p1', '新');
  isReachable = true;
  await sendAnswers(answerWith('新'), 'p1');
  await vi.advanceTimersByTimeAsync(4000);
  await old;
  expect(received.at(-1)).toEqual(['p1', '新']);
});
