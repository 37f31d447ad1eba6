import { PersonalDraft } from '#/data/stores/PersonalDraft';

interface KeptQuestions {
  /** A `Questionnaire` as JSON. */
  json: string;
  isPrerequisite: boolean;
  selectedTemplateIndex?: number | undefined;
}

/** Unfinished questions of an organiser. They are deleted with the draft of their campaign. */
export const newQuestionsDraft = (campaignDraft: string) =>
  new PersonalDraft<KeptQuestions>('campaign_questions', campaignDraft);
