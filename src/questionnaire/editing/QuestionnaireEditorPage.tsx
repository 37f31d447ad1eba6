/*
 * Lets an organizer put together a questionnaire from templates and own questions, and submits it.
 * The view model holds the templates, the questions and the switch; the page passes each tap on to
 * it and renders the state that results. A submit checks the questions first and scrolls to an
 * unfinished one. If the model returns a created questionnaire, the page closes with it as its
 * result.
 */
import { Plus } from 'lucide-react';
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { chooseTabByKey } from '#/widgets/controls/chooseTabByKey';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { Switch } from '#/widgets/controls/Switch';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { CreatedQuestionnaire, QuestionnaireEditorRouteArgs } from '../routes';
import { EditedQuestionCard } from './EditedQuestionCard';
import styles from './editing.module.css';
import { QuestionnaireEditorViewModel } from './QuestionnaireEditorViewModel';
import { showQuestionKindSheet } from './questionKindSheet';
import { findUnfinishedQuestion } from './questions';

/**
 * Serves both as the visible text and as the name of the switch, so that the two can't differ.
 */
const prerequisiteText = '开启后，报名活动必须填写问卷信息';

export default function QuestionnaireEditorPage({ args }: PageProps<QuestionnaireEditorRouteArgs>) {
  const model = usePageViewModel(() => new QuestionnaireEditorViewModel(args));
  // The type parameter is the result that the page hands back when it closes.
  const closePage = useClosePage<CreatedQuestionnaire>();
  // While `isSending` is true, the content is inert and the guard for unsaved changes is told
  // about it.
  const { viewState, isSending } = model;
  // The page stays until the questionnaire is created: its result adds the questionnaire to the campaign.
  useUnsavedGuard(model.isUnsaved, isSending, model.forgetQuestions);

  async function addQuestion() {
    const kind = await showQuestionKindSheet();
    // Without a chosen kind, the questions stay as they are.
    if (kind) model.addQuestionnaireQuestion(kind);
  }

  async function submit() {
    // Read once at the tap: the questions that are checked are the same ones that are submitted,
    // even if the state changes in between.
    const { data: edited } = model.viewState;
    if (!edited) return;
    // One unfinished question is enough to stop; the user is led to it and submits again after
    // completing it.
    const unfinished = findUnfinishedQuestion(edited.fields);
    if (unfinished) {
      showTextToast(unfinished.message);
      // To the top, since the toast about it covers the middle.
      document.getElementById(unfinished.questionId)?.scrollIntoView({ block: 'start' });
      // Returns before the model is asked to submit, so the page remains editable.
      return;
    }
    const created = await model.submitEditedQuestionnaire(edited);
    // Without a result the page stays open, with the questions still in the model for another try.
    if (created) await closePage(created);
  }

  // Submitting needs at least one question: the button is disabled before the state has data and
  // also when the selected template is empty. The button for adding a question is shown even with
  // an empty list, so the user can always get out of that state.
  return (
    <Page
      className={styles.page}
      title="用户信息收集"
      footer={
        <PillButton
          size="medium"
          tone="dark"
          disabled={!viewState.data?.fields.length}
          onClick={submit}
        >
          提交
        </PillButton>
      }
    >
      <ViewModelHost model={model} loading={<EditorSkeleton />}>
        {({ templates, fields, isPrerequisite, selectedTemplateIndex }) => (
          // Changes during the upload of the questions would be lost.
          <div className={styles.content} inert={isSending}>
            <div className={styles.prerequisite}>
              {prerequisiteText}
              <Switch
                name={prerequisiteText}
                checked={isPrerequisite}
                onChange={(isOn) => model.setPrerequisite(isOn)}
              />
            </div>
            <div
              className={styles.templates}
              role="tablist"
              onKeyDown={chooseTabByKey}
              aria-label="模板"
            >
              {templates.map(({ id, tag }, index) => (
                <button
                  key={id}
                  type="button"
                  role="tab"
                  aria-selected={index === selectedTemplateIndex}
                  onClick={() => model.selectQuestionnaireTemplate(index)}
                >
                  <span>{tag?.name || '默认模板'}</span>
                </button>
              ))}
            </div>
            {fields.map((field, index) => (
              <EditedQuestionCard
                key={field.questionId}
                field={field}
                index={index}
                model={model}
              />
            ))}
            {fields.length === 0 && (
              <div className={styles.empty}>
                <EmptyStateView title="当前模板没有选项" message="点击底部按钮添加选项吧" />
              </div>
            )}
            <button type="button" className={styles.addQuestion} onClick={addQuestion}>
              <Plus size={18} aria-hidden />
              添加问题
            </button>
          </div>
        )}
      </ViewModelHost>
    </Page>
  );
}

/**
 * Borrows the card and line classes of the editor, so that the layout hardly shifts when the
 * questions replace the placeholders.
 */
const EditorSkeleton = () => (
  <Skeleton count={4} gap={12} className={styles.content}>
    <div className={styles.card}>
      <div className={styles.line}>
        <p className={styles.words}>
          <SkeletonText width="60%" />
        </p>
      </div>
    </div>
  </Skeleton>
);
