/*
 * Shows paged participation records with their loading, empty and end states. The model supplies
 * the records, and each is drawn by `row`, which a page can replace to add actions.
 */
import type { ReactNode } from 'react';
import type { ParticipatedRecord } from '#/proto/gen/peltra/participant_pb';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import type { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import { ParticipatedRecordItem, ParticipatedRecordSkeleton } from './ParticipatedRecordItem';
import styles from './participatedRecord.module.css';

/**
 * Shared by the list and its skeleton, so both space their rows alike.
 */
const gap = 12;

interface ParticipatedRecordListProps<Model> {
  model: Model;
  /** Replaces the default row, for records with actions. */
  row?: (props: RowProps<ParticipatedRecord, Model>) => ReactNode;
  empty: ReactNode;
}

/**
 * Generic over the model, so that a custom `row` sees the page's own model type with its actions,
 * not just the base class.
 */
export function ParticipatedRecordList<Model extends CursorPagedViewModel<ParticipatedRecord>>({
  model,
  row = RecordRow,
  empty,
}: ParticipatedRecordListProps<Model>) {
  return (
    <PagedItemList
      className={styles.records}
      model={model}
      row={row}
      getKey={getRecordId}
      gap={gap}
      loading={
        <Skeleton className={styles.records} count={4} gap={gap}>
          <ParticipatedRecordSkeleton />
        </Skeleton>
      }
      empty={empty}
      end={<NoMoreBanner />}
    />
  );
}

const getRecordId = ({ id }: ParticipatedRecord) => id;

/**
 * Passes no children, so the default row has no buttons of its own.
 */
function RecordRow({ item }: { item: ParticipatedRecord }) {
  return <ParticipatedRecordItem record={item} />;
}
