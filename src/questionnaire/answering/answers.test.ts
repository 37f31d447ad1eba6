/*
 * Checks which answer is reported as missing and which earlier answers survive in a newer
 * questionnaire. Small builders make one question of each kind, and `ask` turns them into a
 * questionnaire, so that each table row shows only what matters for its case.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { type QuestionnaireFieldSchema, QuestionnaireSchema } from '#/proto/gen/questionnaire_pb';
import { adoptAnswers, findMissingAnswer } from './answers';

type Choice = MessageInitShape<typeof QuestionnaireFieldSchema>['choice'];

const text = (answer: string, question = '姓名'): Choice => ({
  case: 'text',
  value: { id: 'part', question, answer },
});
const choose = (answer: string, choices = ['会', '不会']): Choice => ({
  case: 'singleChoice',
  value: { id: 'part', question: '会游泳吗', choices, answer },
});
const pictures = (...ids: string[]): Choice => ({
  case: 'imageQuestion',
  value: { id: 'part', question: '上传装备照片', answerImages: ids.map((id) => ({ id })) },
});

/**
 * The ids follow the position: q0, q1 and so on. Two questionnaires built here therefore have
 * matching questions at the same place, which `adoptAnswers` relies on.
 */
const ask = (...choices: Choice[]) =>
  create(QuestionnaireSchema, {
    id: 'q',
    fields: choices.map((choice, index) => ({ questionId: `q${index}`, choice })),
  });

// The first row mixes an ordinary and a full-width space, since trimming has to remove both. The
// row with two gaps expects the message of the earlier one.
it.each<[string, Choice[], string | undefined]>([
  ['a text of blanks', [text(' 　')], '请填写姓名'],
  ['no choice', [choose('')], '请选择会游泳吗'],
  ['no picture', [pictures()], '请上传装备照片'],
  ['the second and the third', [text('小鱼'), choose(''), pictures()], '请选择会游泳吗'],
  ['nothing', [text('小鱼'), choose('会'), pictures('a')], undefined],
  ['a question that asks nothing', [undefined, { case: 'text', value: {} }], undefined],
])('tells that %s is missing', (_, choices, message) => {
  expect(findMissingAnswer(ask(...choices))?.message).toBe(message);
});

// The columns after the name are the current question, the earlier one with its answer, and the
// expected result.
it.each<[string, Choice, Choice, Choice]>([
  [
    'keeps an answer to a question in new words',
    text('', '全名'),
    text('小鱼'),
    text('小鱼', '全名'),
  ],
  ['keeps that an answer was deleted', text('小鱼'), text(''), text('')],
  [
    'drops a choice that is no longer offered',
    choose('', ['会']),
    choose('不会'),
    choose('', ['会']),
  ],
  ['keeps pictures in their order', pictures('a'), pictures('b', 'a'), pictures('b', 'a')],
  ['drops what was answered to another kind of question', pictures(), text('小鱼'), pictures()],
])('%s', (_, now, earlier, adopted) => {
  expect(adoptAnswers(ask(now), ask(earlier))).toEqual(ask(adopted));
});
