/*
 * Shows a paged list of tickets that can be pulled to refresh, either the current ones or the
 * archive, depending on a route argument. The page creates one view model and gives it to the
 * list, which renders a TicketRow for each ticket. The model reloads after a change to an order,
 * on a pull, and quietly when the user returns to the page. Loading and empty lists have their own
 * views.
 */
import { History } from 'lucide-react';
import { showCampaignsOfCity } from '#/feed/routes';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { Page } from '#/widgets/controls/Page';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { openTicketWallet, type TicketWalletRouteArgs } from '../routes';
import { TicketCardSkeleton } from './TicketCard';
import { TicketRow } from './TicketRow';
import { TicketWalletViewModel } from './TicketWalletViewModel';
import styles from './ticketWallet.module.css';

/**
 * Shared by the list and its skeleton, so that the cards don't shift when loading ends.
 */
const ticketGap = 12;

/** The current tickets, or the archive of past ones. */
export default function TicketWalletPage({ args }: PageProps<TicketWalletRouteArgs>) {
  // The archive is this same page opened again with the flag set, which is why its button is left
  // out there.
  const { isArchivedTickets: isArchive } = args;
  // The model keeps the flag it was created with, so one model serves either the current tickets
  // or the archive, not both.
  const model = usePageViewModel(() => new TicketWalletViewModel(isArchive));
  // The refresh methods are handed over as bare functions here and below, so they must work
  // without their receiver.
  useRefreshAfterChange('order', model.refresh);
  // A friend may have accepted a ticket, or the user has moved up from the waiting list.
  useRefreshOnReturn(model.refreshQuietly);
  return (
    <Page title={isArchive ? '历史票夹' : '票夹'}>
      <RefreshableListView onRefresh={model.refresh}>
        {!isArchive && (
          <IconLabelButton
            className={styles.archive}
            icon={<History size={16} aria-hidden />}
            label="历史票夹"
            placement="left"
            onClick={() => openTicketWallet({ isArchivedTickets: true })}
          />
        )}
        <PagedItemList
          className={styles.tickets}
          model={model}
          row={TicketRow}
          getKey={getFeedId}
          gap={ticketGap}
          loading={
            <Skeleton className={styles.tickets} count={3} gap={ticketGap}>
              <TicketCardSkeleton />
            </Skeleton>
          }
          empty={
            <EmptyStateView
              title="你的票夹空空的"
              message="快去买票参加活动吧"
              buttonText="去看看活动"
              onAction={showCampaignsOfCity}
            />
          }
        />
      </RefreshableListView>
    </Page>
  );
}

/**
 * Read only while the page renders, when the module has been evaluated, so it may stand below the
 * component. Being outside it, the function keeps its identity between renders.
 */
const getFeedId = ({ id }: TicketFeed) => id;
