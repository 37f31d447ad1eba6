import { useEffect } from 'react';
import type { CampaignItem } from '#/post/shared/campaignItem';
import { FeedItemCard } from '#/post/shared/FeedItemCard';
import type { Notifier } from '#/services/notifier';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { usePageViewModel, useViewModelValue } from '#/widgets/viewModel/hooks';
import { CampaignFeedViewModel, type FeedFilter } from './campaignFeeds';
import { useCuratedPost } from './curatedPosts';
import styles from './feeds.module.css';
import { NoCampaignsView, type WayOn } from './NoCampaignsView';

export const getCampaignId = ({ campaign }: CampaignItem) => campaign.id;

interface CampaignFeedListProps {
  cityCode: string;
  isHomeCity: boolean;
  tabTagId: number;
  filter: FeedFilter;
  /** The tab is the one in view. Another one keeps what it has loaded, and draws nothing. */
  isCurrent: boolean;
  refreshes: Notifier;
  wayOn: WayOn;
}

export function CampaignFeedList({
  filter,
  isCurrent,
  refreshes,
  wayOn,
  ...args
}: CampaignFeedListProps) {
  const model = usePageViewModel(() => new CampaignFeedViewModel({ ...args, filter }));

  useEffect(() => {
    if (isCurrent) model.applyFilter(filter);
  }, [model, filter, isCurrent]);
  useEffect(() => {
    if (isCurrent) return refreshes.add(model.refreshAll);
  }, [model, refreshes, isCurrent]);

  if (!isCurrent) return null;
  return (
    <div className={styles.feed}>
      <PagedItemList
        className={styles.cards}
        model={model}
        row={CampaignFeedRow}
        getKey={getCampaignId}
        empty={<NoCampaignsView wayOn={wayOn} />}
        end={<NoMoreBanner />}
      />
    </div>
  );
}

function CampaignFeedRow({ item, index, model }: RowProps<CampaignItem, CampaignFeedViewModel>) {
  const { cityCode, tabTagId } = model.args;
  return (
    <>
      {model.slotAbove(index) === 'joinedClubs' ? (
        <JoinedClubsBlock model={model} />
      ) : (
        <CuratedPostSlot position={index} cityCode={cityCode} tagId={tabTagId} />
      )}
      <div className={styles.card}>
        <FeedItemCard {...item} />
      </div>
    </>
  );
}

function JoinedClubsBlock({ model }: { model: CampaignFeedViewModel }) {
  const item = useViewModelValue(model, ({ joinedClubsItem }) => joinedClubsItem);
  if (!item) return null;
  return (
    <section className={styles.joinedClubs}>
      <h2>我加入的俱乐部</h2>
      <FeedItemCard {...item} />
    </section>
  );
}

interface CuratedPostSlotProps {
  position: number;
  cityCode: string;
  tagId: number;
}

function CuratedPostSlot({ position, cityCode, tagId }: CuratedPostSlotProps) {
  const { post, campaign } = useCuratedPost(position, cityCode, tagId) ?? {};
  if (!post || !campaign) return null;
  return (
    <div className={styles.card}>
      <FeedItemCard post={post} campaign={campaign} />
    </div>
  );
}
