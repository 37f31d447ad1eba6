/*
 * Follows questionnaires through the API of a sandbox, with three people who have different
 * rights. The first test fills one in and checks who may write, read or unmask the answers; the
 * second creates new ones and checks that the answered one stays as it was. Refusals are told
 * apart by status: 400 for unacceptable content, 403 for the wrong person.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import {
  type Questionnaire,
  type QuestionnaireSchema,
  QuestionnaireService,
} from '#/proto/gen/questionnaire_pb';
import { clientOf, logIn, sendFile } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

/** Both take part in the badminton evening; the organiser is the boss of its club. */
const [member, friend, organiser] = ['13800000002', '13800000003', '13957100033'] as const;

const sandbox = provideSandbox();
const drawing = '<svg xmlns="http://www.w3.org/2000/svg"/>';

/**
 * Logs in once and uses the session for both services. The returned functions are bound to this
 * person and to the questionnaire of one campaign, but take any participation, so a test can try
 * to reach somebody else's.
 */
async function enterAs(cellphone: string) {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  const peltra = clientOf(sandbox.url, PeltraService, sessionId);
  const questions = clientOf(sandbox.url, QuestionnaireService, sessionId);
  const { post, participantInfo } = await peltra.callGetCampaign({ postId: 'on-board' });
  const questionnaireId = post?.questionnaireId ?? '';
  const read = (participantId: string) =>
    questions.callGetQuestionnaire({
      questionnaireId,
      choice: { case: 'participantView', value: { participantId } },
    });
  // Sensitive answers come back masked unless their question ids are listed, and by default none
  // are.
  const readForClub = (participantId: string, sensitiveQuestions: string[] = []) =>
    questions.callGetQuestionnaire({
      questionnaireId,
      choice: { case: 'clubQueryView', value: { participantId, sensitiveQuestions } },
    });
  const send = (questionnaire: Questionnaire | undefined, participantId: string) =>
    questions.callUpdateQuestionnaireOfParticipant({ questionnaire, participantId });
  return { peltra, participantId: participantInfo?.participantId ?? '', read, readForClub, send };
}

/**
 * Fills in the given object itself and returns it, so a second call on the same questionnaire
 * overwrites the first answers. A single choice gets its second option.
 */
function answer(questionnaire: Questionnaire | undefined, pictureId: string) {
  for (const { choice } of questionnaire?.fields ?? []) {
    if (choice.case === 'text') choice.value.answer = '小鱼';
    if (choice.case === 'singleChoice') choice.value.answer = choice.value.choices[1] ?? '';
    if (choice.case === 'imageQuestion') {
      choice.value.answerImages = [create(ObjectInfoSchema, { id: pictureId })];
    }
  }
  return questionnaire;
}

test('answers belong to a participation: its owner writes them, the organiser reads them', async () => {
  const mine = await enterAs(member);
  const theirs = await enterAs(friend);
  const staff = await enterAs(organiser);
  const { questionnaire, isFilled } = await mine.read(mine.participantId);
  expect(isFilled).toBe(false);

  // The picture was uploaded by the friend, so the member may not use it in an answer, not even in
  // their own participation.
  const forged = answer(questionnaire, await sendFile(theirs.peltra, drawing, 'image/svg+xml'));
  await expect(mine.send(forged, mine.participantId)).rejects.toMatchObject({ status: 400 });
  // The same questionnaire now carries a picture of the member. It is valid, so the next refusal
  // can only be due to the sender.
  const answered = answer(questionnaire, await sendFile(mine.peltra, drawing, 'image/svg+xml'));
  await expect(theirs.send(answered, mine.participantId)).rejects.toMatchObject({ status: 403 });
  await mine.send(answered, mine.participantId);

  const answers = (read: { questionnaire?: Questionnaire }) =>
    read.questionnaire?.fields.map(({ choice }) => choice.value);
  // Answers are sent with the id of a picture but read back with an address on the sandbox.
  const pictures = { answerImages: [{ url: expect.stringContaining(sandbox.url) }] };
  const shown = [{ answer: '能打几个来回' }, { answer: '小鱼' }, pictures];
  expect(answers(await mine.read(mine.participantId))).toMatchObject(shown);
  // The friend takes part in the same campaign, yet their own participation stays unfilled.
  expect((await theirs.read(theirs.participantId)).isFilled).toBe(false);

  await expect(theirs.readForClub(mine.participantId)).rejects.toMatchObject({ status: 403 });
  // The organiser sees the choice and the picture at once, but asterisks in place of the text.
  // Asking again with the ids of the sensitive questions reveals it.
  const masked = await staff.readForClub(mine.participantId);
  expect(answers(masked)).toMatchObject([shown[0], { answer: '******' }, pictures]);
  const sensitive = masked.questionnaire?.fields.filter((field) => field.sensitive) ?? [];
  const asked = sensitive.map(({ questionId }) => questionId);
  expect(answers(await staff.readForClub(mine.participantId, asked))).toMatchObject(shown);
});

test('organisers create new questionnaires, and never change answered ones', async () => {
  // Creates a questionnaire and reads it back, so the checks see what was stored and not what was
  // sent.
  const make = async (
    cellphone: string,
    questionnaire: MessageInitShape<typeof QuestionnaireSchema>,
  ) => {
    const { sessionId } = await logIn(sandbox.url, cellphone);
    const client = clientOf(sandbox.url, QuestionnaireService, sessionId);
    const { questionnaireId } = await client.callCreateQuestionnaire({ questionnaire });
    return (await client.callGetQuestionnaire({ questionnaireId })).questionnaire;
  };
  const { read, participantId } = await enterAs(member);
  const { questionnaire: asked } = await read(participantId);
  if (!asked) throw new Error('the badminton evening asks nothing');

  // The copy still carries the id of the answered questionnaire. The server has to assign a new
  // one instead of overwriting the original, which is compared in full afterwards.
  const changed = await make(organiser, { ...asked, fields: asked.fields.slice(1) });
  expect(changed?.id).not.toBe(asked.id);
  expect(changed?.fields.map(({ choice }) => choice.value?.question)).toEqual(
    asked.fields.slice(1).map(({ choice }) => choice.value?.question),
  );
  expect((await read(participantId)).questionnaire).toEqual(asked);

  await expect(make(member, asked)).rejects.toMatchObject({ status: 403 });
  const ask = (question: string) =>
    make(organiser, { fields: [{ choice: { case: 'text', value: { question } } }] });
  // This emoji is one visible character but eight UTF-16 units, so fifty of them have a length of
  // 400. They are accepted while 51 plain characters are refused: the limit of 50 counts what a
  // reader sees.
  await ask('👨‍👩‍👧'.repeat(50));
  await expect(ask('问'.repeat(51))).rejects.toMatchObject({ status: 400 });
  // A questionnaire without questions is refused too.
  await expect(make(organiser, {})).rejects.toMatchObject({ status: 400 });
});
