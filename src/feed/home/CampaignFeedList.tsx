/*
 * Renders the campaign feed of one tab, and keeps its view model while the tab is hidden. The
 * model comes from a prepared feed if there is one, otherwise it is created with the current
 * filter. Effects then connect it to the filter, the refresh signal and a retry after failure, but
 * only while the tab is current. Rows are drawn as cards, with a section of its own for joined
 * clubs.
 */
import { type RefObject, useEffect } from 'react';
import { useCampaignChanges } from '#/post/shared/CampaignListViewModel';
import type { CampaignItem } from '#/post/shared/campaignItem';
import { FeedItemCard } from '#/post/shared/FeedItemCard';
import type { Notifier } from '#/services/notifier';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { CampaignFeedViewModel, type FeedFilter } from './campaignFeeds';
import { FeedSkeleton } from './FeedSkeleton';
import type { FeedCard } from './feedSlots';
import styles from './feeds.module.css';
import { NoCampaignsView, type WayOn } from './NoCampaignsView';
import { findPreparedFeed } from './preparedFeed';
import { useFreshList } from './useFreshList';

export const getCampaignId = ({ campaign }: CampaignItem) => campaign.id;

interface CampaignFeedListProps {
  cityCode: string;
  isHomeCity: boolean;
  tabTagId: number;
  filter: FeedFilter;
  /** Only the list of the current tab is rendered. The others keep their items. */
  isCurrent: boolean;
  scroller: RefObject<HTMLElement | null>;
  refreshes: Notifier;
  wayOn: WayOn;
}

export function CampaignFeedList({
  filter,
  isCurrent,
  scroller,
  refreshes,
  wayOn,
  ...args
}: CampaignFeedListProps) {
  // `args` holds the city, the home city flag and the tab, but not the filter. A prepared feed is
  // therefore found without regard to the filter, which the effect below applies to it.
  const model = usePageViewModel(
    () => findPreparedFeed(args) ?? new CampaignFeedViewModel({ ...args, filter }),
  );

  // Also runs when the tab becomes current, so a filter changed while it was hidden takes effect
  // then.
  useEffect(() => {
    if (isCurrent) model.applyFilter(filter);
  }, [model, filter, isCurrent]);
  useEffect(() => {
    // What `add` returns is handed to React as the cleanup, which runs when the tab is left or the
    // model changes.
    if (isCurrent) return refreshes.add(() => void model.refresh());
  }, [model, refreshes, isCurrent]);
  // Retries a failed list when its tab is opened. The state isn't a dependency, so a failure while
  // the tab is open doesn't start an endless round of reloads.
  useEffect(() => {
    if (isCurrent && model.viewState.state === 'failed') void model.reloadViewState();
  }, [model, isCurrent]);
  useFreshList(model, scroller, isCurrent);
  useCampaignChanges(model, isCurrent);

  // Must stay below the hooks: React needs the same hooks in every render, whether the tab is
  // current or not.
  if (!isCurrent) return null;
  return (
    <div className={styles.feed}>
      <PagedItemList
        className={styles.cards}
        model={model}
        row={CampaignFeedRow}
        getKey={getCampaignId}
        loading={<FeedSkeleton className={styles.cards} />}
        empty={<NoCampaignsView wayOn={wayOn} />}
        end={<NoMoreBanner />}
      />
    </div>
  );
}

/**
 * `slot` is taken out of the item here, so it only chooses the layout and isn't passed to the
 * card.
 */
function CampaignFeedRow({ item: { slot, ...item } }: RowProps<FeedCard>) {
  if (slot !== 'joinedClubs') {
    return (
      <div className={styles.card}>
        <FeedItemCard {...item} />
      </div>
    );
  }
  return (
    <section className={styles.joinedClubs}>
      <h2>我加入的俱乐部</h2>
      <FeedItemCard {...item} />
    </section>
  );
}
