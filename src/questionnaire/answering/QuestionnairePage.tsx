/*
 * Shows the questions of a questionnaire and submits the answers. The view model holds the
 * questionnaire, and each card sends its changes there, so the page itself stores nothing. A
 * submit first looks for a missing answer and leads the user to it; only complete answers go to
 * the model, and the page closes when the model reports success.
 */
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import bannerUrl from '../assets/banner.svg';
import type { QuestionnaireRouteArgs } from '../routes';
import { findMissingAnswer, isAsked } from './answers';
import { QuestionCard } from './QuestionCard';
import { QuestionnaireViewModel } from './QuestionnaireViewModel';
import styles from './questionnaire.module.css';

export default function QuestionnairePage({ args }: PageProps<QuestionnaireRouteArgs>) {
  const model = usePageViewModel(() => new QuestionnaireViewModel(args));
  const closePage = useClosePage();
  const { viewState, isUploading, isSending } = model;
  // Undefined until there is something to show, which keeps the submit button disabled.
  const { data: questionnaire } = viewState;
  // The answers are stored in a draft. Only running uploads would be lost.
  useUnsavedGuard(isUploading, isSending);

  async function submit() {
    if (!questionnaire) return;
    const missing = findMissingAnswer(questionnaire);
    if (missing) {
      showTextToast(missing.message);
      // To the top, since the toast about it covers the middle.
      document.getElementById(missing.questionId)?.scrollIntoView({ block: 'start' });
      // Nothing has been sent and `isSending` is still false, so the user can fill in the answer
      // right away.
      return;
    }
    // After a failure the page stays open with its answers. After a success `isSending` remains
    // true, so the cards stay inert while the page closes.
    if (await model.submitQuestionnaireAnswers(questionnaire)) await closePage();
  }

  return (
    <Page
      title="报名信息"
      className={styles.page}
      footer={
        <PillButton
          size="medium"
          tone="dark"
          disabled={!questionnaire || isUploading}
          onClick={submit}
        >
          提交
        </PillButton>
      }
    >
      <RefreshableListView onRefresh={model.refresh}>
        <img className={styles.banner} src={bannerUrl} alt="" />
        <ViewStateView
          viewState={viewState}
          onRetry={() => model.reloadViewState()}
          loading={<QuestionsSkeleton />}
        >
          {({ fields }) => {
            // The same filter as in `findMissingAnswer`, so a submit can't ask for a question that
            // isn't on the page.
            const questions = fields.filter(isAsked);
            if (questions.length === 0) return <EmptyStateView title="没有需要填写的问题" />;
            return (
              // Changes during the upload of the answers would be lost.
              <div className={styles.cards} inert={isSending}>
                {questions.map((field) => (
                  <QuestionCard key={field.questionId} field={field} model={model} />
                ))}
              </div>
            );
          }}
        </ViewStateView>
      </RefreshableListView>
    </Page>
  );
}

/**
 * Uses the classes of the real cards, so that the placeholders take their layout.
 */
const QuestionsSkeleton = () => (
  <Skeleton count={4} gap={12} className={styles.cards}>
    <div className={styles.card}>
      <p className={styles.question}>
        <SkeletonText width="60%" />
      </p>
      <div className={styles.answer} />
    </div>
  </Skeleton>
);
