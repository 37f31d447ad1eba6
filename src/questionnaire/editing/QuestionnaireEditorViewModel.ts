import { clone } from '@bufbuild/protobuf';
import { questionnaireClient } from '#/data/clients';
import { maxOnceOnlyMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import {
  type Questionnaire,
  type QuestionnaireField,
  QuestionnaireFieldSchema,
} from '#/proto/gen/questionnaire_pb';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { CreatedQuestionnaire, QuestionnaireEditorRouteArgs } from '../routes';
import { newQuestion, type QuestionKind } from './questions';

interface EditedQuestionnaire {
  templates: readonly Questionnaire[];
  /** The questions as the organiser has them now. */
  fields: readonly QuestionnaireField[];
}

export class QuestionnaireEditorViewModel extends PagedListViewModel<EditedQuestionnaire> {
  isPrerequisite: boolean;
  /** None as long as the organiser goes on from earlier questions. */
  selectedTemplateIndex: number | undefined;
  hasChanges = false;
  isSending = false;
  /** Where the organiser writes next. */
  addedQuestionId: string | undefined;
  private readonly questionnaireId: string | undefined;

  constructor({ isPrerequisite, questionnaireId }: QuestionnaireEditorRouteArgs) {
    super();
    this.isPrerequisite = isPrerequisite;
    this.questionnaireId = questionnaireId;
    this.selectedTemplateIndex = questionnaireId ? undefined : 0;
  }

  get fields(): readonly QuestionnaireField[] {
    return this.viewState.data?.fields ?? [];
  }

  protected async load(): Promise<EditedQuestionnaire> {
    const [{ questionnaire: templates }, earlier] = await Promise.all([
      questionnaireClient().callListQuestionnaireTemplates(),
      this.questionnaireId ? loadQuestionnaire(this.questionnaireId) : undefined,
    ]);
    return { templates, fields: (earlier ?? templates[0])?.fields ?? [] };
  }

  setPrerequisite(isPrerequisite: boolean): void {
    this.isPrerequisite = isPrerequisite;
    this.notify();
  }

  async selectQuestionnaireTemplate(index: number): Promise<void> {
    if (index === this.selectedTemplateIndex) return;
    const message = '切换模版后会覆盖当前内容，确定使用新的用户信息模版？';
    if ((await showConfirmDialog('切换模板', { message })) !== 'right') return;
    this.selectedTemplateIndex = index;
    this.changeFields((_, templates) => templates[index]?.fields ?? []);
    this.hasChanges = false;
  }

  addQuestionnaireQuestion(kind: QuestionKind): void {
    const question = newQuestion(kind);
    this.addedQuestionId = question.questionId;
    this.changeFields((fields) => [...fields, question]);
  }

  /** `change` gets a copy of the question as it is at this moment. */
  updateQuestionnaireQuestion(
    questionId: string,
    change: (choice: QuestionnaireField['choice']) => void,
  ): void {
    this.changeFields((fields) =>
      fields.map((field) => {
        if (field.questionId !== questionId) return field;
        const changed = clone(QuestionnaireFieldSchema, field);
        change(changed.choice);
        return changed;
      }),
    );
  }

  deleteQuestionnaireQuestion(questionId: string): void {
    this.changeFields((fields) => fields.filter((field) => field.questionId !== questionId));
  }

  /** Takes finished questions. After a failure it resolves with nothing, and they stay. */
  async submitEditedQuestionnaire(): Promise<CreatedQuestionnaire | undefined> {
    const questionnaire = { fields: [...this.fields] };
    this.setSending(true);
    const creation = questionnaireClient().callCreateQuestionnaire(
      { questionnaire },
      { timeoutMs: maxOnceOnlyMs },
    );
    const outcome = await showLoadingWhile('提交中…', wrapAsViewState(creation));
    this.setSending(false);
    await awaitViewStateWithToast(outcome, () => showTextToast('成功创建问卷'));
    if (outcome.state !== 'success') return undefined;
    return {
      questionnaireId: outcome.data.questionnaireId,
      isPrerequisite: this.isPrerequisite,
    };
  }

  private changeFields(
    change: (
      fields: readonly QuestionnaireField[],
      templates: readonly Questionnaire[],
    ) => readonly QuestionnaireField[],
  ): void {
    const { data } = this.viewState;
    if (!data) return;
    this.hasChanges = true;
    this.setViewStateSuccess({ ...data, fields: change(data.fields, data.templates) });
  }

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
