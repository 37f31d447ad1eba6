/*
 * Holds the rules for answers: which fields count as questions, which answer is missing and what
 * can be taken over from an earlier state. The functions don't modify the questionnaires they get.
 */
import { clone } from '@bufbuild/protobuf';
import {
  type Questionnaire,
  type QuestionnaireField,
  QuestionnaireSchema,
} from '#/proto/gen/questionnaire_pb';

export const maxImages = 9;

/** Fields without a question are neither shown nor required. */
export const isAsked = ({ choice: { value } }: QuestionnaireField): boolean =>
  value !== undefined && (value.id !== '' || value.question !== '');

export interface MissingAnswer {
  questionId: string;
  /** The message for the user. */
  message: string;
}

/** The first question without an answer. */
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
      // Blanks alone count as no answer, but the text itself is not trimmed.
      return choice.value.answer.trim() ? undefined : `请填写${choice.value.question}`;
    case 'singleChoice':
      return choice.value.answer ? undefined : `请选择${choice.value.question}`;
    case 'imageQuestion':
      // The question is itself worded as a request: 上传装备照片 becomes 请上传装备照片.
      return choice.value.answerImages.length > 0 ? undefined : `请${choice.value.question}`;
    default:
      return undefined;
  }
}

/** Copies earlier answers into the current questions, as far as they still fit. */
export function adoptAnswers(questionnaire: Questionnaire, earlier: Questionnaire): Questionnaire {
  const adopted = clone(QuestionnaireSchema, questionnaire);
  for (const { questionId, choice } of adopted.fields) {
    // Matched by id, so the questions may have been reordered or reworded in the meantime.
    const given = earlier.fields.find((field) => field.questionId === questionId)?.choice;
    if (choice.case === 'text' && given?.case === 'text') {
      // Also copies an empty text, so that an answer the user deleted doesn't come back.
      choice.value.answer = given.value.answer;
    } else if (choice.case === 'singleChoice' && given?.case === 'singleChoice') {
      const { answer } = given.value;
      // A choice that is no longer offered is skipped, and the answer in the current questionnaire
      // stays.
      if (choice.value.choices.includes(answer)) choice.value.answer = answer;
    } else if (choice.case === 'imageQuestion' && given?.case === 'imageQuestion') {
      // The list is now shared with `earlier`, so later changes have to replace it instead of
      // editing it in place.
      choice.value.answerImages = given.value.answerImages;
    }
  }
  return adopted;
}
