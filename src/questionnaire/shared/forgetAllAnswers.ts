import { userKeyValueCache } from '#/data/stores/keyValueCache';

export const answersKey = 'questionnaire_answers';

/** For a log-out. When a session has merely expired, the answers wait for the person's return. */
export function forgetAllAnswers(): void {
  void userKeyValueCache.removeKeyValue(answersKey);
}
