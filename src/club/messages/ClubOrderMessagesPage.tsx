/*
 * Shows the participation records of one club as a list of order messages. The page takes the
 * club's id and name from its route and creates a view model, which fetches the records page by
 * page with a cursor and also serves the list's refresh. The list reloads after an 'order' change
 * too, such as the one RefundRequestsViewModel tells once a refund is answered, and when the user
 * returns to the page.
 */
import { peltraClient } from '#/data/clients';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { ParticipatedRecordList } from '#/post/shared/records/ParticipatedRecordList';
import type { ParticipatedRecord } from '#/proto/gen/peltra/participant_pb';
import { Page } from '#/widgets/controls/Page';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { type ClubNameArgs, openClubHomePage } from '../routes';

/** Loading these messages marks them as read for the whole staff. */
class ClubOrderMessagesViewModel extends CursorPagedViewModel<ParticipatedRecord> {
  constructor(private readonly clubId: string) {
    super();
  }

  protected async fetchPage(
    cursor: string,
    limit: number,
  ): Promise<FetchedPage<ParticipatedRecord>> {
    const request = { clubId: this.clubId, pagination: { cursor, limit } };
    // The response calls its rows records, while the paging base class expects items, hence the
    // renaming.
    const { records, nextCursor } = await peltraClient().callListParticipatedRecordsOfClub(request);
    return { items: records, nextCursor };
  }
}

export default function ClubOrderMessagesPage({
  args: { clubID, clubName },
}: PageProps<ClubNameArgs>) {
  const model = usePageViewModel(() => new ClubOrderMessagesViewModel(clubID));
  // Both hooks get the function without its object, so refresh and refreshOnReturn must not rely
  // on being called as methods.
  useRefreshAfterChange('order', model.refresh);
  useRefreshOnReturn(model.refreshOnReturn);
  return (
    <Page title={`订单消息·${clubName}`}>
      <RefreshableListView onRefresh={model.refresh}>
        <ParticipatedRecordList
          model={model}
          empty={
            <EmptyStateView
              title="还没有上车消息"
              message="多发活动，才能有更多人上车哦~"
              buttonText="去俱乐部主页"
              onAction={() => openClubHomePage(clubID)}
            />
          }
        />
      </RefreshableListView>
    </Page>
  );
}
