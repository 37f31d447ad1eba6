/*
 * Shows the user's participation records as a list of messages that loads page by page. The view
 * model fetches the pages by cursor, and the page gives it to the list. It is refreshed by
 * pulling, after a change to an order and on return to the page; an empty list offers a way to the
 * campaigns of the city.
 */
import { peltraClient } from '#/data/clients';
import { showCampaignsOfCity } from '#/feed/routes';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import { ParticipatedRecordList } from '#/post/shared/records/ParticipatedRecordList';
import type { ParticipatedRecord } from '#/proto/gen/peltra/participant_pb';
import { Page } from '#/widgets/controls/Page';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';

class MyOrderMessagesViewModel extends CursorPagedViewModel<ParticipatedRecord> {
  protected async fetchPage(
    cursor: string,
    limit: number,
  ): Promise<FetchedPage<ParticipatedRecord>> {
    // No user id is sent, unlike in the profile feeds.
    const request = { pagination: { cursor, limit } };
    const { records, nextCursor } = await peltraClient().callListParticipatedRecords(request);
    return { items: records, nextCursor };
  }
}

export default function MyOrderMessagesPage() {
  // Passed as a factory, so that rendering again doesn't construct a new model and lose the loaded
  // pages.
  const model = usePageViewModel(() => new MyOrderMessagesViewModel());
  useRefreshAfterChange('order', model.refresh);
  // A separate handler from the plain refresh that a pull or an order change triggers.
  useRefreshOnReturn(model.refreshOnReturn);
  return (
    <Page title="通知消息">
      <RefreshableListView onRefresh={model.refresh}>
        <ParticipatedRecordList
          model={model}
          empty={
            <EmptyStateView
              title="还没有上车消息"
              message="来都来了，还是上个车嘛~"
              buttonText="去看看活动"
              onAction={showCampaignsOfCity}
            />
          }
        />
      </RefreshableListView>
    </Page>
  );
}
