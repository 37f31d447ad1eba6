/*
 * Lays out a staff page for any role: an invitation panel, a heading and the list, all inside a
 * view that can be refreshed. The caller supplies the model, the texts and the row. The list is
 * reloaded on request and after an invitation was sent.
 */
import type { ReactNode } from 'react';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { ClubStuff } from '#/proto/gen/peltra/club_stuff_pb';
import { Page } from '#/widgets/controls/Page';
import type { RowsProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { AddPanel } from '../../shared/managed/AddPanel';
import { ManagedListHeading } from '../../shared/managed/ManagedListHeading';
import type { ClubStaffViewModel } from './ClubStaffViewModel';
import styles from './staff.module.css';

/**
 * `getKey` is left out because the page sets it itself. The other list properties pass through
 * unchanged in `rows`.
 */
interface StaffPageProps extends Omit<RowsProps<ClubStuff, ClubStaffViewModel>, 'getKey'> {
  title: string;
  tip: string;
  action: string;
  /** Resolves with true if an invitation was sent. */
  onInvite: () => Promise<boolean>;
  heading: string;
  loading: ReactNode;
  empty: ReactNode;
}

/** Lists the staff with one role, with a button to invite more. */
export function StaffPage({
  model,
  title,
  tip,
  action,
  onInvite,
  heading,
  ...rows
}: StaffPageProps) {
  useRefreshOnReturn(model.refreshOnReturn);

  async function invite() {
    // A cancelled or failed invitation resolves with false and causes no reload.
    if (await onInvite()) await model.refresh();
  }

  // After a failed load the invitation panel is hidden, while the list stays in place to show the
  // state of the model.
  return (
    <Page className={styles.page} title={title}>
      <RefreshableListView onRefresh={model.refresh}>
        {model.viewState.state !== 'failed' && (
          <AddPanel tip={tip} action={action} onAdd={invite} />
        )}
        <ManagedListHeading title={heading} model={model} />
        <PagedItemList model={model} getKey={getUserId} {...rows} />
      </RefreshableListView>
    </Page>
  );
}

/**
 * Identifies a row by user, so each user may occur only once in a list.
 */
const getUserId = ({ userId }: ClubStuff) => userId;
