/*
 * Tests how answers are stored, sent, retried and handed on to a next order. The view of the
 * backend is a stubbed `fetch` that works on real protobuf bytes, while drafts go through a fake
 * IndexedDB. Each test steers the stub with `isReachable` and `isFilled`, then compares what
 * arrived in `received` with what is left in the drafts.
 */
import 'fake-indexeddb/auto';
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { forgetPlainDrafts } from '#/data/stores/PersonalDraft';
import {
  GetQuestionnaireResponseSchema,
  QuestionnaireSchema,
  UpdateQuestionnaireOfParticipantRequestSchema,
} from '#/proto/gen/questionnaire_pb';
import { getToastState } from '#/widgets/toast/toasts';
import { AnswerDraft } from './AnswerDraft';
import { resendKeptAnswers } from './resendKeptAnswers';
import { lacksAnswers, sendAnswers, sendAnswersOfOrder } from './sendAnswers';

/** The answers that have arrived at the backend. */
let received: [participantId: string, answer: string][];
/**
 * Read by the stub at each request, so a test can cut and restore the network midway.
 */
let isReachable: boolean;
/** Whether the backend has answers, maybe from another phone. */
let isFilled: boolean;

beforeEach(async () => {
  received = [];
  isReachable = true;
  isFilled = false;
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    if (!isReachable) throw new TypeError('Failed to fetch');
    if (url.endsWith('/GetQuestionnaire')) {
      const answer = create(GetQuestionnaireResponseSchema, { isFilled });
      return new Response(toBinary(GetQuestionnaireResponseSchema, answer) as BodyInit);
    }
    // Any URL other than the one above is treated as an update of a participant's answers.
    const request = fromBinary(UpdateQuestionnaireOfParticipantRequestSchema, body as Uint8Array);
    const choice = request.questionnaire?.fields[0]?.choice;
    received.push([request.participantId, choice?.case === 'text' ? choice.value.answer : '']);
    // No bytes at all are a valid protobuf message in which each field has its default.
    return new Response(new Uint8Array());
  });
  requestContext.initRequestContext('http://peltra.test/api/');
  requestContext.setApiToken('token');
  await userKeyValueCache.openKeyValueBox('u1');
  forgetPlainDrafts();
});

// Fake timers left over from one test would stall the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * A questionnaire with a single text answer, the only field that `received` and `readAnswer` look
 * at.
 */
const answerWith = (answer: string) =>
  create(QuestionnaireSchema, {
    id: 'q',
    fields: [{ questionId: 'name', choice: { case: 'text', value: { answer } } }],
  });

const orderOf = (participantId: string) => ({ id: `order of ${participantId}`, participantId });

async function readAnswer(participantId: string): Promise<string | undefined> {
  const kept = await new AnswerDraft('q', participantId).read();
  const choice = kept?.questionnaire.fields[0]?.choice;
  return choice?.case === 'text' ? choice.value.answer : undefined;
}

/**
 * Stores answers that the user is still typing; `submit` below stores finished ones.
 */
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

  // Another user's box shows none of the drafts, and after the return to the first user they are
  // gone as well.
  await userKeyValueCache.openKeyValueBox('u2');
  expect(await readAnswer('p2')).toBeUndefined();
  await userKeyValueCache.openKeyValueBox('u1');
  forgetPlainDrafts();
  expect(await readAnswer('p2')).toBeUndefined();
});

it('retries to send answers from before the order, then refers to the ticket', async () => {
  // Only these two functions are faked, so that retries can be brought forward while other
  // scheduling stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await keep('', '小鱼');
  isReachable = false;
  const outcome = sendAnswersOfOrder(answerWith('小鱼'), orderOf('p1'));
  // The answers must be in the participant's own draft while the network is still down, or closing
  // the app now would lose them.
  await vi.waitFor(async () => expect(await readAnswer('p1')).toBe('小鱼'));
  isReachable = true;
  await vi.advanceTimersByTimeAsync(4000);
  await outcome;
  expect(received).toEqual([['p1', '小鱼']]);
  // After the success the participant's draft is gone, but the next order can still begin with
  // these answers.
  expect([await readAnswer(''), await readAnswer('p1')]).toEqual(['小鱼', undefined]);

  isReachable = false;
  const failure = sendAnswersOfOrder(answerWith('小虾'), orderOf('p2'));
  // Moves the clock on by two seconds at each check, so the test needn't know how many attempts
  // come before the toast.
  await vi.waitFor(async () => {
    await vi.advanceTimersByTimeAsync(2000);
    expect(getToastState().toast?.text).toContain('票夹');
  });
  await failure;
  expect(await readAnswer('p2')).toBe('小虾');
});

it('never sends old answers after newer ones', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  isReachable = false;
  const old = sendAnswersOfOrder(answerWith('旧'), orderOf('p1'));
  // Waits until the old answers are stored, so that the newer ones replace them and not the other
  // way round.
  await vi.waitFor(async () => expect(await readAnswer('p1')).toBe('旧'));
  await keep('p1', '新');
  isReachable = true;
  await sendAnswers(answerWith('新'), 'p1');
  // Gives a retry of the old answers the time to fire. They may have arrived earlier, but the last
  // entry has to be the new one.
  await vi.advanceTimersByTimeAsync(4000);
  await old;
  expect(received.at(-1)).toEqual(['p1', '新']);
});

it('keeps a correction that the user types while the old answers arrive', async () => {
  // Wraps the stub from `beforeEach`: the correction is stored just before each request goes on,
  // hence while the old answers are on their way.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    await keep('p1', '新');
    return fetch(url, init);
  });
  await sendAnswersOfOrder(answerWith('旧'), orderOf('p1'));
  expect(received).toEqual([['p1', '旧']]);
  // The success concerns the old answers, so it mustn't delete the draft that now holds different
  // ones.
  expect(await readAnswer('p1')).toBe('新');
});

const submit = (participantId: string, answer: string) =>
  new AnswerDraft('q', participantId).keep({
    questionnaire: answerWith(answer),
    isSubmitted: true,
  });

it('offers the newest answers to the next order, but only after another look', async () => {
  await submit('', '花生');
  await sendAnswersOfOrder(answerWith('花生'), orderOf('p1'));
  await sendAnswers(answerWith('花生和虾'), 'p1');
  const next = new AnswerDraft('q', '');
  // The correction for the first order reaches the next one too, but not as submitted, so the user
  // is asked again.
  expect([await readAnswer(''), await next.readSubmitted()]).toEqual(['花生和虾', undefined]);
});

it('replaces no newer answers for the next order, nor any that the backend may have', async () => {
  await submit('', '花生和虾');
  // The order carries other answers than the draft for the next order, which therefore stays.
  await sendAnswersOfOrder(answerWith('花生'), orderOf('p1'));
  expect(await readAnswer('')).toBe('花生和虾');

  await keep('', '花生');
  isReachable = false;
  // Offline, it's unknown whether the backend has answers. They are reported as lacking, but the
  // participant's draft isn't filled with the ones for the next order.
  expect(await lacksAnswers('q', orderOf('p2'))).toBe(true);
  expect(await readAnswer('p2')).toBeUndefined();
});

it('sends the answers of an order at the next start, unless the backend has newer ones', async () => {
  // Only the second draft has both a participant and finished answers. The first waits for an
  // order, the third is still being typed.
  await Promise.all([submit('', '下一单'), submit('p1', '小鱼'), keep('p2', '小')]);
  await resendKeptAnswers();
  expect(received).toEqual([['p1', '小鱼']]);
  const left = ['', 'p1', 'p2'].map(readAnswer);
  expect(await Promise.all(left)).toEqual(['下一单', undefined, '小']);

  isFilled = true;
  await submit('p1', '小鱼');
  await resendKeptAnswers();
  // Still the one entry from the first run: the backend already has answers, so the kept ones are
  // dropped without being sent.
  expect(received).toHaveLength(1);
  expect(await readAnswer('p1')).toBeUndefined();
});

it('asks for answers after an order only if nobody has given them', async () => {
  await sendAnswersOfOrder(answerWith('小鱼'), orderOf('p1'));
  // `isFilled` is still false here, so the result can't come from that flag.
  expect(await lacksAnswers('q', orderOf('p1'))).toBe(false);
  isFilled = true;
  expect(await lacksAnswers('q', orderOf('p2'))).toBe(false);
  isFilled = false;
  expect(await lacksAnswers('q', orderOf('p2'))).toBe(true);
  // The backend is reachable and has nothing for this participant, so the draft begins with the
  // answers of the previous order.
  expect(await readAnswer('p2')).toBe('小鱼');
});

it.each([
  ['the next order', ''],
  ['this one', 'p1'],
])('keeps trying after the payment to send answers that were kept for %s', async (_, keptFor) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await submit(keptFor, '小鱼');
  const { fetch } = globalThis;
  // Stands in for the network after the payment and records that an attempt was made.
  const lose = vi.fn().mockRejectedValue(new TypeError('Failed to fetch'));
  vi.stubGlobal('fetch', lose);
  // The answers exist already, so the user isn't asked again even though sending them fails.
  expect(await lacksAnswers('q', orderOf('p1'))).toBe(false);
  // The network returns only after an attempt has failed, so what arrives below must come from a
  // retry.
  await vi.waitFor(() => expect(lose).toHaveBeenCalled());
  vi.stubGlobal('fetch', fetch);
  await vi.waitFor(async () => {
    await vi.advanceTimersByTimeAsync(2000);
    expect(received).toEqual([['p1', '小鱼']]);
  });
});
