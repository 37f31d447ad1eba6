/*
 * Backs a page on which an organiser picks a template or earlier questions, edits them and creates
 * a questionnaire from them. `load` builds the first state from the backend and the stored draft;
 * after that, each edit passes through `change`, which publishes a new state and then stores or
 * deletes the draft. Edits build new arrays and messages instead of altering the loaded ones, so
 * the templates stay as they arrived. A submission deletes the draft only after the backend has
 * accepted the questions.
 */
import { clone, create } from '@bufbuild/protobuf';
import { questionnaireClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  type Questionnaire,
  type QuestionnaireField,
  QuestionnaireFieldSchema,
  QuestionnaireSchema,
} from '#/proto/gen/questionnaire_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { CreatedQuestionnaire, QuestionnaireEditorRouteArgs } from '../routes';
import { newQuestionsDraft } from '../shared/questionsDraft';
import { newQuestion, type QuestionKind } from './questions';

interface EditedQuestionnaire {
  /**
   * Part of the state, so that switching to another template needs no further request.
   */
  templates: readonly Questionnaire[];
  /** The current questions. */
  fields: readonly QuestionnaireField[];
  isPrerequisite: boolean;
  /** Undefined while the organiser edits earlier questions. */
  selectedTemplateIndex: number | undefined;
  /** Whether the questions differ from the earlier ones or from the template. */
  hasChanges: boolean;
}

export class QuestionnaireEditorViewModel extends PagedListViewModel<EditedQuestionnaire> {
  /** Stays true after a success, until the page has closed. */
  isSending = false;
  /** The id of the new question, which gets the focus. */
  addedQuestionId: string | undefined;
  private readonly draft: ReturnType<typeof newQuestionsDraft>;

  constructor(private readonly args: QuestionnaireEditorRouteArgs) {
    super();
    this.draft = newQuestionsDraft(args.campaignDraft ?? '');
  }

  /** Whether the page should ask before it closes. */
  get isUnsaved(): boolean {
    // Before the first load there is no data, and `undefined === !flag` is false, so nothing
    // counts as unsaved; a plain `!==` would say the opposite. If the page was opened with true
    // and the flag is now false, `false === !true` holds.
    const { data } = this.viewState;
    return Boolean(data?.hasChanges) || data?.isPrerequisite === !this.args.isPrerequisite;
  }

  protected async load(): Promise<EditedQuestionnaire> {
    const { isPrerequisite, questionnaireId } = this.args;
    // The templates are needed even when a draft is found, since the organiser can still switch to
    // one. If one of the three reads fails, the whole load fails.
    const [{ questionnaire: templates }, earlier, kept] = await Promise.all([
      questionnaireClient().callListQuestionnaireTemplates(),
      questionnaireId ? loadQuestionnaire(questionnaireId) : undefined,
      this.draft.read(),
    ]);
    // A draft wins over the earlier questionnaire and over the templates. Without one, or if its
    // JSON yields no message, the editor starts afresh below.
    const unfinished = kept && messageFromProtoJson(QuestionnaireSchema, kept.json);
    if (unfinished) {
      const { selectedTemplateIndex } = kept;
      const { fields } = unfinished;
      // `hasChanges` is true even if only the flag had been altered before. Setting the flag back
      // then doesn't delete the restored draft.
      return {
        templates,
        fields,
        isPrerequisite: kept.isPrerequisite,
        selectedTemplateIndex,
        hasChanges: true,
      };
    }
    return {
      templates,
      fields: (earlier ?? templates[0])?.fields ?? [],
      isPrerequisite,
      selectedTemplateIndex: questionnaireId ? undefined : 0,
      hasChanges: false,
    };
  }

  setPrerequisite(isPrerequisite: boolean): void {
    this.change(() => ({ isPrerequisite }));
  }

  async selectQuestionnaireTemplate(index: number): Promise<void> {
    if (index === this.viewState.data?.selectedTemplateIndex) return;
    const message = '切换模版后会覆盖当前内容，确定使用新的用户信息模版？';
    // Any result but `'right'` leaves the questions and the selection as they are.
    if ((await showConfirmDialog('切换模板', { message })) !== 'right') return;
    // For a new questionnaire, a freshly chosen template is a clean start, so nothing needs
    // keeping. When an earlier questionnaire was opened, the template replaces its questions and
    // therefore counts as a change.
    this.change(({ templates }) => ({
      selectedTemplateIndex: index,
      fields: templates[index]?.fields ?? [],
      hasChanges: Boolean(this.args.questionnaireId),
    }));
  }

  addQuestionnaireQuestion(kind: QuestionKind): void {
    const question = newQuestion(kind);
    // Set before the new state is published, so that a render caused by it already finds the id.
    this.addedQuestionId = question.questionId;
    this.changeFields((fields) => [...fields, question]);
  }

  /** `change` gets a copy of the current question. */
  updateQuestionnaireQuestion(
    questionId: string,
    change: (choice: QuestionnaireField['choice']) => void,
  ): void {
    this.changeFields((fields) =>
      fields.map((field) => {
        if (field.questionId !== questionId) return field;
        // The field may still belong to a template or to an earlier state, so `change` may only
        // write to a copy. The other questions keep their identity.
        const changed = clone(QuestionnaireFieldSchema, field);
        change(changed.choice);
        return changed;
      }),
    );
  }

  deleteQuestionnaireQuestion(questionId: string): void {
    this.changeFields((fields) => fields.filter((field) => field.questionId !== questionId));
  }

  /** Expects complete questions. Returns undefined after a failure and keeps them. */
  async submitEditedQuestionnaire({
    fields,
    isPrerequisite,
  }: EditedQuestionnaire): Promise<CreatedQuestionnaire | undefined> {
    this.setSending(true);
    const questionnaire = { fields: [...fields] };
    const creation = questionnaireClient().callCreateQuestionnaire(
      { questionnaire },
      { timeoutMs: onceOnlyTimeoutMs },
    );
    const outcome = await showLoadingWhile('提交中…', wrapAsViewState(creation));
    // The page was left meanwhile. Without its result, the campaign has no questionnaire: the draft stays.
    if (this.isDisposed) return undefined;
    await awaitViewStateWithToast(outcome, () => showTextToast('成功创建问卷'));
    // A failure allows another attempt and leaves the draft stored.
    if (outcome.state !== 'success') {
      this.setSending(false);
      return undefined;
    }
    await this.forgetQuestions();
    return { questionnaireId: outcome.data.questionnaireId, isPrerequisite };
  }

  /**
   * A property with an arrow function, so it can be handed over as a callback without losing
   * `this`.
   */
  readonly forgetQuestions = (): Promise<void> => this.draft.forget();

  private changeFields(
    edit: (fields: readonly QuestionnaireField[]) => readonly QuestionnaireField[],
  ): void {
    // Nothing is compared with the starting point: typing a letter and deleting it again still
    // counts as a change.
    this.change(({ fields }) => ({ fields: edit(fields), hasChanges: true }));
  }

  /**
   * Merges the part that `edit` returns into the current state. Does nothing while no data is
   * loaded.
   */
  private change(edit: (edited: EditedQuestionnaire) => Partial<EditedQuestionnaire>): void {
    const { data } = this.viewState;
    if (!data) return;
    const edited = { ...data, ...edit(data) };
    this.setViewStateSuccess(edited);
    // Must follow the new state, since `isUnsaved` reads it. With untouched questions, switching
    // the flag stores a draft and switching it back deletes it. The edit doesn't wait for the
    // storage.
    void (this.isUnsaved ? this.keepQuestions(edited) : this.forgetQuestions());
  }

  private keepQuestions({
    fields,
    isPrerequisite,
    selectedTemplateIndex,
  }: EditedQuestionnaire): Promise<void> {
    // The message carries just the questions. The flag and the template index are stored beside
    // the JSON, where `load` looks for them.
    const questionnaire = create(QuestionnaireSchema, { fields: [...fields] });
    const json = messageToProtoJson(QuestionnaireSchema, questionnaire);
    return this.draft.keep({ json, isPrerequisite, selectedTemplateIndex });
  }

  /**
   * `isSending` lies outside the view state, so listeners have to be notified separately.
   */
  private setSending(isSending: boolean): void {
    this.isSending = isSending;
    this.notify();
  }
}

async function loadQuestionnaire(questionnaireId: string): Promise<Questionnaire | undefined> {
  const { questionnaire } = await questionnaireClient().callGetQuestionnaire({
    questionnaireId,
    choice: { case: 'clubCreateView', value: {} },
  });
  return questionnaire;
}
