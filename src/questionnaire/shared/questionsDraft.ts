import { PersonalDraft } from '#/data/stores/PersonalDraft';

interface KeptQuestions {
  /** A questionnaire of them. */
  json: string;
  isPrerequisite: boolean;
  selectedTemplateIndex?: number | undefined;
}

/** Questions that an organiser is still writing. They are forgotten with the draft of their campaign. */
export const newQuestionsDraft = (campaignDraft: string) =>
  new PersonalDraft<KeptQuestions>('campaign_questions', campaignDraft);
