import { PersonalDraft } from '#/data/stores/PersonalDraft';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import { type Questionnaire, QuestionnaireSchema } from '#/proto/gen/questionnaire_pb';

/** A placed order, as far as its answers matter. */
export interface AnsweredOrder {
  id: string;
  participantId: string;
}

export interface KeptAnswers {
  questionnaire: Questionnaire;
  /** The answers are complete and wait for the order, or for the network. */
  isSubmitted: boolean;
  /** The order that has taken them. The next one begins with them, but asks again, unless this one was cancelled. */
  takenBy?: AnsweredOrder;
}

/** Answers for the next order, or for a ticket until the backend has them. */
export class AnswerDraft {
  private readonly draft: PersonalDraft<Omit<KeptAnswers, 'questionnaire'> & { json: string }>;

  /** An empty `participantId` stands for the next order. */
  constructor(questionnaireId: string, participantId: string) {
    this.draft = new PersonalDraft('questionnaire_answers', `${questionnaireId} ${participantId}`);
  }

  async read(): Promise<KeptAnswers | undefined> {
    const kept = await this.draft.read();
    if (!kept) return undefined;
    const { json, ...state } = kept;
    const questionnaire = messageFromProtoJson(QuestionnaireSchema, json);
    return questionnaire && { questionnaire, ...state };
  }

  /** Undefined if there are none, or if they were changed or taken by an order since. */
  async readSubmitted(): Promise<Questionnaire | undefined> {
    const kept = await this.read();
    return kept?.isSubmitted ? kept.questionnaire : undefined;
  }

  keep({ questionnaire, ...state }: KeptAnswers): Promise<void> {
    return this.draft.keep({
      json: messageToProtoJson(QuestionnaireSchema, questionnaire),
      ...state,
    });
  }

  forget(): Promise<void> {
    return this.draft.forget();
  }

  /** Keeps answers that the user is correcting meanwhile. */
  async forgetSubmitted(): Promise<void> {
    if (await this.readSubmitted()) await this.forget();
  }
}
