import { openRoute } from '#/navigation/openRoute';
import { readFlag, readTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';

export interface QuestionnaireRouteArgs {
  questionnaireId: string;
  /** Empty while there is no order yet. */
  participantId: string;
}

export const questionnaireRoute: PageRouteDef<QuestionnaireRouteArgs> = {
  prefix: '/',
  name: 'questionnaire',
  page: () => import('./answering/QuestionnairePage'),
  readArgs: ({ query }) => readTexts(query, 'questionnaireId', 'participantId'),
  needsOpener: ({ participantId }) => !participantId,
};

/** Without a participant, `AnswerDraft` has the submitted answers afterwards, also if the phone closes the app. */
export const openQuestionnaire = (args: QuestionnaireRouteArgs) =>
  openRoute(questionnaireRoute, args);

export interface QuestionnaireEditorRouteArgs {
  isPrerequisite: boolean;
  /** The earlier questionnaire to edit. Without it, the editor begins with a template. */
  questionnaireId?: string | undefined;
  /** The name of the campaign's draft, with which unfinished questions are stored. */
  campaignDraft?: string | undefined;
}

export const questionnaireEditorRoute: PageRouteDef<QuestionnaireEditorRouteArgs> = {
  prefix: '/',
  name: 'create_questionnaire',
  page: () => import('./editing/QuestionnaireEditorPage'),
  readArgs: ({ query }) => ({
    isPrerequisite: readFlag(query, 'isPrerequisite'),
    ...readTexts(query, 'questionnaireId', 'campaignDraft'),
  }),
  needsOpener: () => true,
};

/** Always a new questionnaire, also when an earlier one was edited. */
export interface CreatedQuestionnaire {
  questionnaireId: string;
  /** Participants must answer it before they can sign up. */
  isPrerequisite: boolean;
}

export const openQuestionnaireEditor = (args: QuestionnaireEditorRouteArgs) =>
  openRoute<CreatedQuestionnaire>(questionnaireEditorRoute, args);
