import { PersonalDraft } from '#/data/stores/PersonalDraft';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import { type Questionnaire, QuestionnaireSchema } from '#/proto/gen/questionnaire_pb';

export interface KeptAnswers {
  questionnaire: Questionnaire;
  /** The answers are complete and wait to be sent. */
  isSubmitted: boolean;
}

/** Answers that haven't been sent yet. */
export class AnswerDraft {
  private readonly draft: PersonalDraft<{ json: string; isSubmitted: boolean }>;

  /** An empty `participantId` stands for the next order. */
  constructor(questionnaireId: string, participantId: string) {
    this.draft = new PersonalDraft('questionnaire_answers', `${questionnaireId} ${participantId}`);
  }

  async read(): Promise<KeptAnswers | undefined> {
    const kept = await this.draft.read();
    const questionnaire = kept && messageFromProtoJson(QuestionnaireSchema, kept.json);
    return questionnaire && { questionnaire, isSubmitted: kept.isSubmitted };
  }

  /** Undefined if there are none, or if they were changed since. */
  async readSubmitted(): Promise<Questionnaire | undefined> {
    const kept = await this.read();
    return kept?.isSubmitted ? kept.questionnaire : undefined;
  }

  keep({ questionnaire, isSubmitted }: KeptAnswers): Promise<void> {
    return this.draft.keep({
      json: messageToProtoJson(QuestionnaireSchema, questionnaire),
      isSubmitted,
    });
  }

  forget(): Promise<void> {
    return this.draft.forget();
  }
}
