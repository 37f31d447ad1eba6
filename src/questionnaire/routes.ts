import { openRoute } from '#/navigation/openRoute';
import { pageToCome } from '#/navigation/pageToCome';
import { readFlag, readTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';

export interface QuestionnaireRouteArgs {
  questionnaireId: string;
  /** Empty while the answers still wait for an order. */
  participantId: string;
}

export const questionnaireRoute: PageRouteDef<QuestionnaireRouteArgs> = {
  prefix: '/',
  name: 'questionnaire',
  page: pageToCome,
  readArgs: ({ query }) => readTexts(query, 'questionnaireId', 'participantId'),
};

export const openQuestionnaire = (args: QuestionnaireRouteArgs) =>
  openRoute(questionnaireRoute, args);

export interface QuestionnaireEditorRouteArgs {
  isPrerequisite: boolean;
}

export const questionnaireEditorRoute: PageRouteDef<QuestionnaireEditorRouteArgs> = {
  prefix: '/',
  name: 'create_questionnaire',
  page: pageToCome,
  readArgs: ({ query }) => ({ isPrerequisite: readFlag(query, 'isPrerequisite') }),
};

export const openQuestionnaireEditor = (args: QuestionnaireEditorRouteArgs) =>
  openRoute(questionnaireEditorRoute, args);
