/*
 * Shows the campaigns of the coming weekends as a paged list below a picture. One view model
 * supplies the rows, and the notifier, `useFreshList` and `useCampaignChanges` all act on that
 * same model.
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
import superWeekendUrl from './assets/super_weekend.svg';
import { getCampaignId } from './CampaignFeedList';
import { SuperWeekendViewModel } from './campaignFeeds';
import { FeedSkeleton } from './FeedSkeleton';
import styles from './feeds.module.css';
import { NoCampaignsView } from './NoCampaignsView';
import { useFreshList } from './useFreshList';

interface SuperWeekendListProps {
  scroller: RefObject<HTMLElement | null>;
  /**
   * The list stays mounted behind the other tab, so being mounted does not mean being visible.
   */
  isShown: boolean;
  refreshes: Notifier;
  /** Called by the button of the empty list. */
  onLeave: () => void;
}

export function SuperWeekendList({ scroller, isShown, refreshes, onLeave }: SuperWeekendListProps) {
  const model = usePageViewModel(() => new SuperWeekendViewModel());
  // The result of `add` is the cleanup of the effect and ends the subscription. `void` drops the
  // promise, so the notifier does not wait for the load.
  useEffect(() => refreshes.add(() => void model.refresh()), [model, refreshes]);
  useFreshList(model, scroller, isShown);
  useCampaignChanges(model);
  return (
    <>
      <img className={styles.weekendPicture} src={superWeekendUrl} alt="" />
      <div className={styles.weekend}>
        <PagedItemList
          model={model}
          row={SuperWeekendRow}
          getKey={getCampaignId}
          loading={<FeedSkeleton />}
          empty={<NoCampaignsView wayOn={{ text: '看看平日的活动', take: onLeave }} />}
          end={<NoMoreBanner />}
        />
      </div>
    </>
  );
}

/**
 * Defined outside the list so that `row` is the same component in each render. One created inside
 * would be new each time, and React would remount the rows.
 */
function SuperWeekendRow({ item }: RowProps<CampaignItem>) {
  return (
    <div className={styles.card}>
      <FeedItemCard {...item} />
    </div>
  );
}
