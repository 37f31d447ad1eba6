import { create } from '@bufbuild/protobuf';
import { generateUuid } from '#/platform/random/generateUuid';
import { type QuestionnaireField, QuestionnaireFieldSchema } from '#/proto/gen/questionnaire_pb';

export type QuestionKind = NonNullable<QuestionnaireField['choice']['case']>;

/** Of a question, and of a choice. */
export const longestQuestion = 50;
export const fewestChoices = 2;
export const mostChoices = 7;

export function newQuestion(kind: QuestionKind): QuestionnaireField {
  const id = generateUuid();
  const choices = Array<string>(fewestChoices).fill('');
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
  /** For the organiser. */
  message: string;
}

/** The first question that can't be asked yet. */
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
  const hasQuestion = Boolean(choice.value?.question.trim());
  switch (choice.case) {
    case 'text':
      return hasQuestion ? undefined : '请配置文本题问题';
    case 'singleChoice':
      return hasQuestion ? describeChoices(choice.value.choices) : '请配置单选题问题';
    case 'imageQuestion':
      return hasQuestion ? undefined : '请配置图片问题';
    default:
      return undefined;
  }
}

function describeChoices(choices: readonly string[]): string | undefined {
  const words = choices.map((choice) => choice.trim());
  if (words.includes('')) return '请配置单选题选项';
  // An answer is the words of a choice: who has chosen one of two alike has chosen both.
  return new Set(words).size < words.length ? '单选题选项不能重复' : undefined;
}
