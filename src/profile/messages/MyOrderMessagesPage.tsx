import { peltraClient } from '#/data/clients';
import { showCampaignsOfCity } from '#/feed/routes';
import {
  ParticipatedRecordItem,
  ParticipatedRecordSkeleton,
} from '#/post/shared/records/ParticipatedRecordItem';
import type { ParticipatedRecord } from '#/proto/gen/peltra/participant_pb';
import { Page } from '#/widgets/controls/Page';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import styles from './messages.module.css';

const recordGap = 12;

class MyOrderMessagesViewModel extends CursorPagedViewModel<ParticipatedRecord> {
  protected async fetchPage(
    cursor: string,
    limit: number,
  ): Promise<FetchedPage<ParticipatedRecord>> {
    const request = { pagination: { cursor, limit } };
    const { records, nextCursor } = await peltraClient().callListParticipatedRecords(request);
    return { items: records, nextCursor };
  }
}

export default function MyOrderMessagesPage() {
  const model = usePageViewModel(() => new MyOrderMessagesViewModel());
  return (
    <Page title="通知消息">
      <RefreshableListView onRefresh={model.refresh}>
        <PagedItemList
          className={styles.records}
          model={model}
          row={RecordRow}
          getKey={getRecordId}
          gap={recordGap}
          loading={
            <Skeleton className={styles.records} count={4} gap={recordGap}>
              <ParticipatedRecordSkeleton />
            </Skeleton>
          }
          empty={
            <EmptyStateView
              title="还没有上车消息"
              message="来都来了，还是上个车嘛~"
              buttonText="去看看活动"
              onAction={showCampaignsOfCity}
            />
          }
          end={<NoMoreBanner />}
        />
      </RefreshableListView>
    </Page>
  );
}

const getRecordId = ({ id }: ParticipatedRecord) => id;

function RecordRow({ item }: RowProps<ParticipatedRecord>) {
  return <ParticipatedRecordItem record={item} />;
}
