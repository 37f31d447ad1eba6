import { clone } from '@bufbuild/protobuf';
import {
  type Questionnaire,
  type QuestionnaireField,
  QuestionnaireSchema,
} from '#/proto/gen/questionnaire_pb';

export const mostImages = 9;

/** What asks nothing is neither shown nor missed. */
export const isAsked = ({ choice: { value } }: QuestionnaireField): boolean =>
  value !== undefined && (value.id !== '' || value.question !== '');

export interface MissingAnswer {
  questionId: string;
  /** For the person. */
  message: string;
}

/** The first question that still needs an answer. */
export function findMissingAnswer({ fields }: Questionnaire): MissingAnswer | undefined {
  for (const field of fields.filter(isAsked)) {
    const message = describeMissingAnswer(field);
    if (message) return { questionId: field.questionId, message };
  }
  return undefined;
}

function describeMissingAnswer({ choice }: QuestionnaireField): string | undefined {
  switch (choice.case) {
    case 'text':
      return choice.value.answer.trim() ? undefined : `请填写${choice.value.question}`;
    case 'singleChoice':
      return choice.value.answer ? undefined : `请选择${choice.value.question}`;
    case 'imageQuestion':
      return choice.value.answerImages.length > 0 ? undefined : `请${choice.value.question}`;
    default:
      return undefined;
  }
}

/** The questions as they are now with the answers given earlier, as far as they still fit. */
export function adoptAnswers(questionnaire: Questionnaire, earlier: Questionnaire): Questionnaire {
  const adopted = clone(QuestionnaireSchema, questionnaire);
  for (const { questionId, choice } of adopted.fields) {
    const given = earlier.fields.find((field) => field.questionId === questionId)?.choice;
    if (choice.case === 'text' && given?.case === 'text') {
      choice.value.answer = given.value.answer;
    } else if (choice.case === 'singleChoice' && given?.case === 'singleChoice') {
      const { answer } = given.value;
      if (choice.value.choices.includes(answer)) choice.value.answer = answer;
    } else if (choice.case === 'imageQuestion' && given?.case === 'imageQuestion') {
      choice.value.answerImages = given.value.answerImages;
    }
  }
  return adopted;
}
