/*
 * Loads a participant's answers and reloads them with one more id whenever a sensitive answer is
 * requested.
 */
import { questionnaireClient } from '#/data/clients';
import type { QuestionnaireField } from '#/proto/gen/questionnaire_pb';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

export interface ParticipantAnswersArgs {
  questionnaireId: string;
  participantId: string;
  clubId: string;
}

interface ParticipantAnswersData {
  fields: readonly QuestionnaireField[];
  isFilled: boolean;
  /** The ids of sensitive answers that were requested in clear text. The backend masks all others. */
  revealedIds: readonly string[];
}

/** A participant's answers, as the organiser sees them. */
export class ParticipantAnswersViewModel extends PagedListViewModel<ParticipantAnswersData> {
  /**
   * The ids to request, which can be ahead of those in the view state: after a failed reload they
   * stay here, and the next one asks for them again.
   */
  private revealedIds: readonly string[] = [];

  constructor(private readonly args: ParticipantAnswersArgs) {
    super();
  }

  readonly reveal = (questionId: string): Promise<void> => {
    // The set drops an id that is requested twice. A new array leaves the one that a running
    // `load` holds unchanged.
    this.revealedIds = [...new Set([...this.revealedIds, questionId])];
    return this.refresh();
  };

  protected async load(): Promise<ParticipantAnswersData> {
    // Read once, before the request. If `reveal` adds an id meanwhile, the result still names only
    // the ids that this request contained.
    const { revealedIds } = this;
    const { questionnaireId, participantId, clubId } = this.args;
    const value = { participantId, sensitiveQuestions: [...revealedIds] };
    const { questionnaire, isFilled } = await questionnaireClient().callGetQuestionnaire(
      { questionnaireId, choice: { case: 'clubQueryView', value } },
      { clubId },
    );
    return { fields: questionnaire?.fields ?? [], isFilled, revealedIds };
  }
}
