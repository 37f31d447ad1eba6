/*
 * Opens a bottom sheet and ties it to one ParticipantsViewModel. The host shows the skeleton while
 * the model loads, then passes the data to ParticipantList. The list reloads when the user
 * refreshes it and, quietly, when they return to the page. The export button stands outside the
 * refreshable list and appears only for posts with a questionnaire.
 */
import { Download } from 'lucide-react';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { Post } from '#/proto/gen/peltra/campaign_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { ParticipantList, ParticipantListSkeleton } from './ParticipantList';
import { ParticipantsViewModel } from './ParticipantsViewModel';
import styles from './participants.module.css';

/** The organiser's list of participants in one sign-up group. */
export const showParticipantsSheet = (campaignId: string, post: Post) =>
  showTitledBottomSheet('参与者', 500, <Participants campaignId={campaignId} post={post} />);

function Participants({ campaignId, post }: { campaignId: string; post: Post }) {
  // The model keeps the post as it was passed in; a reload fetches participants and waiting
  // people, not the post.
  const model = usePageViewModel(() => new ParticipantsViewModel(campaignId, post));
  // The sheet has no result, hence never: it is closed without a value.
  const close = useAnswer<never>();
  // At the meeting point, participants check in one after the other.
  useRefreshOnReturn(model.refreshQuietly);

  async function exportAnswers() {
    // After a failed export the sheet stays open, so the organiser can try again.
    if (await model.exportAnswers()) close();
  }

  return (
    <div className={styles.sheet}>
      <RefreshableListView onRefresh={model.refresh}>
        <ViewModelHost model={model} loading={<ParticipantListSkeleton />}>
          {(people) => <ParticipantList people={people} model={model} />}
        </ViewModelHost>
      </RefreshableListView>
      {post.questionnaireId && (
        <div className={styles.export}>
          <PillButton size="medium" tone="dark" onClick={exportAnswers}>
            <Download size={20} aria-hidden />
            下载用户信息表
          </PillButton>
        </div>
      )}
    </div>
  );
}
