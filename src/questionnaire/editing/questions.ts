/*
 * Creates empty questions and finds the first one that an organiser still has to complete.
 * `findUnfinishedQuestion` goes through the list in order and stops at the first message from
 * `describeWhatIsMissing`, which looks at the choices only once the question has a text.
 */
import { create } from '@bufbuild/protobuf';
import { generateUuid } from '#/platform/random/generateUuid';
import { type QuestionnaireField, QuestionnaireFieldSchema } from '#/proto/gen/questionnaire_pb';

export type QuestionKind = NonNullable<QuestionnaireField['choice']['case']>;

/** For questions and for choices. */
export const maxQuestionLength = 50;
/**
 * Also the number of empty choices with which a new single choice begins.
 */
export const minChoices = 2;
export const maxChoices = 7;

export function newQuestion(kind: QuestionKind): QuestionnaireField {
  const id = generateUuid();
  const choices = Array<string>(minChoices).fill('');
  return create(QuestionnaireFieldSchema, {
    questionId: generateUuid(),
    choice:
      kind === 'singleChoice'
        ? { case: kind, value: { id, choices } }
        : { case: kind, value: { id } },
  });
}

export interface UnfinishedQuestion {
  questionId: string;
  /** The message for the organiser. */
  message: string;
}

/** The first incomplete question. */
export function findUnfinishedQuestion(
  fields: readonly QuestionnaireField[],
): UnfinishedQuestion | undefined {
  for (const field of fields) {
    const message = describeWhatIsMissing(field);
    if (message) return { questionId: field.questionId, message };
  }
  return undefined;
}

function describeWhatIsMissing({ choice }: QuestionnaireField): string | undefined {
  // Blanks alone don't count as a question. Without a case there is no value, and the result is
  // false.
  const hasQuestion = Boolean(choice.value?.question.trim());
  switch (choice.case) {
    case 'text':
      return hasQuestion ? undefined : '请配置文本题问题';
    case 'singleChoice':
      return hasQuestion ? describeChoices(choice.value.choices) : '请配置单选题问题';
    case 'imageQuestion':
      return hasQuestion ? undefined : '请配置图片问题';
    // A field without a known kind counts as complete, so it can't block the list.
    default:
      return undefined;
  }
}

function describeChoices(choices: readonly string[]): string | undefined {
  // Compared without outer blanks, so "会" and "会 " are equal.
  const words = choices.map((choice) => choice.trim());
  // Comes before the comparison: two choices that are still empty would otherwise be reported as
  // repeated.
  if (words.includes('')) return '请配置单选题选项';
  // An answer is stored as the text of the choice, so two equal choices couldn't be told apart.
  return new Set(words).size < words.length ? '单选题选项不能重复' : undefined;
}
