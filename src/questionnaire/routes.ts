import { openRoute } from '#/navigation/openRoute';
import { readFlag, readTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';
import type { Questionnaire } from '#/proto/gen/questionnaire_pb';

export interface QuestionnaireRouteArgs {
  questionnaireId: string;
  /** Empty while the answers still wait for an order. */
  participantId: string;
}

export const questionnaireRoute: PageRouteDef<QuestionnaireRouteArgs> = {
  prefix: '/',
  name: 'questionnaire',
  page: () => import('./answering/QuestionnairePage'),
  readArgs: ({ query }) => readTexts(query, 'questionnaireId', 'participantId'),
  needsOpener: ({ participantId }) => !participantId,
};

/**
 * `true` once a participant's answers are sent; without a participant the answered questions, for
 * `sendAnswersOfOrder`. A phone may drop the app while pictures are picked, and the result with it: the
 * submitted `AnswerDraft` is still there.
 */
export type QuestionnaireResult = Questionnaire | true;

export const openQuestionnaire = (args: QuestionnaireRouteArgs) =>
  openRoute<QuestionnaireResult>(questionnaireRoute, args);

export interface QuestionnaireEditorRouteArgs {
  isPrerequisite: boolean;
  /** What the organiser has asked before, to go on from; otherwise they begin with a template. */
  questionnaireId?: string | undefined;
  /** Names the draft of the campaign, with which unfinished questions are kept. */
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

/** A new questionnaire, also where an earlier one was changed. */
export interface CreatedQuestionnaire {
  questionnaireId: string;
  /** Nobody signs up without having answered it. */
  isPrerequisite: boolean;
}

export const openQuestionnaireEditor = (args: QuestionnaireEditorRouteArgs) =>
  openRoute<CreatedQuestionnaire>(questionnaireEditorRoute, args);
