import { openRoute } from '#/navigation/openRoute';
import { readFlag, readTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';
import { pageToCome } from '#/widgets/toCome/pageToCome';

export interface QuestionnaireRouteArgs {
  questionnaireId: string;
  /** Empty while the answers still wait for an order. */
  participantId: string;
}

export const questionnaireRoute: PageRouteDef<QuestionnaireRouteArgs> = {
  prefix: '/',
  name: 'questionnaire',
  ...pageToCome('报名问卷'),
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
  ...pageToCome('问卷编辑'),
  readArgs: ({ query }) => ({ isPrerequisite: readFlag(query, 'isPrerequisite') }),
};

export const openQuestionnaireEditor = (args: QuestionnaireEditorRouteArgs) =>
  openRoute(questionnaireEditorRoute, args);
