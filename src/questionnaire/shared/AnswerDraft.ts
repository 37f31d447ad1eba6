import { Lock } from '#/data/lock';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import { type Questionnaire, QuestionnaireSchema } from '#/proto/gen/questionnaire_pb';
import { answersKey } from './forgetAllAnswers';

export interface KeptAnswers {
  questionnaire: Questionnaire;
  /** The person is done with them: they only wait to be sent. */
  isSubmitted: boolean;
}

/** All drafts of a person lie in one value, so that a log-out forgets them at once. */
type Drafts = Record<string, { json: string; isSubmitted: boolean }>;

const changes = new Lock();

/**
 * What somebody has answered and the backend doesn't have yet. It lies in the person's own store, since
 * phones close an app while its camera or album is open.
 */
export class AnswerDraft {
  private readonly box = userKeyValueCache.box;
  private readonly name: string;

  /** Without a participant the answers are those for the next order. */
  constructor(questionnaireId: string, participantId: string) {
    this.name = `${questionnaireId} ${participantId}`;
  }

  async read(): Promise<KeptAnswers | undefined> {
    const draft = (await changes.run(() => this.readDrafts()))[this.name];
    const questionnaire = draft && messageFromProtoJson(QuestionnaireSchema, draft.json);
    return questionnaire && { questionnaire, isSubmitted: draft.isSubmitted };
  }

  keep({ questionnaire, isSubmitted }: KeptAnswers): Promise<void> {
    const json = messageToProtoJson(QuestionnaireSchema, questionnaire);
    return this.change((drafts) => ({ ...drafts, [this.name]: { json, isSubmitted } }));
  }

  forget(): Promise<void> {
    return this.change(({ [this.name]: _, ...others }) => others);
  }

  private change(edit: (drafts: Drafts) => Drafts): Promise<void> {
    return changes.run(async () => {
      const drafts = edit(await this.readDrafts());
      await this.box.putKeyValue(answersKey, JSON.stringify(drafts));
    });
  }

  private async readDrafts(): Promise<Drafts> {
    return JSON.parse((await this.box.readKeyValueString(answersKey)) || '{}');
  }
}
