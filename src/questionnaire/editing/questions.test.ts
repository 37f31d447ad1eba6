/*
 * Checks which message `findUnfinishedQuestion` gives for lists of questions, and that a question
 * fresh from `newQuestion` counts as unfinished.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { QuestionnaireFieldSchema } from '#/proto/gen/questionnaire_pb';
import { findUnfinishedQuestion, newQuestion } from './questions';

type Choice = MessageInitShape<typeof QuestionnaireFieldSchema>['choice'];

/**
 * These builders leave out the ids, since the first test compares messages only.
 */
const text = (question: string): Choice => ({ case: 'text', value: { question } });
const pictures = (question: string): Choice => ({ case: 'imageQuestion', value: { question } });
const choose = (question: string, ...choices: string[]): Choice => ({
  case: 'singleChoice',
  value: { question, choices },
});

// The rows also fix the order of the checks. The third one lacks both its question and a choice,
// yet expects the message about the question; in the sixth, the second of three questions is the
// first incomplete one.
it.each<[string, Choice[], string | undefined]>([
  ['a text question of blanks', [text(' 　')], '请配置文本题问题'],
  ['a picture question', [pictures('')], '请配置图片问题'],
  ['a single choice before its choices', [choose('', '会', '')], '请配置单选题问题'],
  ['a choice', [choose('会游泳吗', '会', ' ')], '请配置单选题选项'],
  ['the difference of two choices', [choose('会游泳吗', '会', '会 ')], '单选题选项不能重复'],
  ['the second and the third', [text('姓名'), pictures(''), text('')], '请配置图片问题'],
  ['nothing', [text('姓名'), pictures('装备'), choose('会游泳吗', '会', '不会')], undefined],
])('tells that %s is missing', (_, choices, message) => {
  const fields = choices.map((choice) => create(QuestionnaireFieldSchema, { choice }));
  expect(findUnfinishedQuestion(fields)?.message).toBe(message);
});

it.each(['singleChoice', 'text', 'imageQuestion'] as const)(
  'requires a text for a new %s',
  (kind) => {
    // The id is random, so the expectation takes it from the question itself.
    const question = newQuestion(kind);
    expect(findUnfinishedQuestion([question])?.questionId).toBe(question.questionId);
  },
);
