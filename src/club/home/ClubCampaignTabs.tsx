/*
 * Shows one of a club's two campaign lists under a tab bar. The lists and the choice of tab belong
 * to the ClubViewModel, so this component subscribes to the shown list and passes taps to
 * selectTab. An empty list offers a next step that depends on the viewer and the tab. The row, key
 * and skeleton helpers are exported for use outside the tabs.
 */
import { useRef } from 'react';
import { showCampaignsOfCity } from '#/feed/routes';
import { openCreatePost } from '#/post/routes';
import { useCampaignChanges } from '#/post/shared/CampaignListViewModel';
import type { CampaignItem } from '#/post/shared/campaignItem';
import { FeedItemCard } from '#/post/shared/FeedItemCard';
import { FeedItemCardSkeleton } from '#/post/shared/FeedItemCardSkeleton';
import { chooseTabByKey } from '#/widgets/controls/chooseTabByKey';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { useViewModel } from '#/widgets/viewModel/hooks';
import { actForClub } from './actForClub';
import type { CampaignTab, ClubViewModel } from './ClubViewModel';
import styles from './clubView.module.css';

/**
 * The order here is the order of the buttons. Each key must match a list in model.campaigns.
 */
const tabs: readonly [CampaignTab, string][] = [
  ['ongoing', '进行中'],
  ['finished', '已结束'],
];

interface ClubCampaignTabsProps {
  model: ClubViewModel;
  isOwn: boolean;
  /**
   * Called from the error view of a list. ClubView passes its refreshAll, so a retry reloads the
   * club and its sections as well as the shown list.
   */
  onRetry: () => unknown;
}

/** The current and the finished campaigns of a club. */
export function ClubCampaignTabs({ model, isOwn, onRetry }: ClubCampaignTabsProps) {
  const section = useRef<HTMLElement>(null);
  const { shownTab } = model;
  // Follows the list of the shown tab. The hidden list stays in the model, so its items are still
  // there when the user comes back.
  const campaigns = useViewModel(model.campaigns[shownTab]);
  useCampaignChanges(campaigns);

  function select(tab: CampaignTab) {
    // Does nothing for the tab that is already shown. Otherwise it switches at once and refreshes
    // the new list in the background.
    model.selectTab(tab);
    // The tabs share one scroller. Show the start of the new list, even if the old one was scrolled further down.
    if (section.current && section.current.getBoundingClientRect().top < 0) {
      // Reached when the top of the section is above the viewport, for example at -400. At 200 the
      // tab bar is still in view and the position stays as it is.
      section.current.scrollIntoView();
    }
  }

  /** The button of an empty list: create a campaign (owner), see finished ones, or look for others. */
  function getWayOn(): WayOn {
    // Ownership is checked before the tab, so the owner is invited to publish in both tabs.
    if (isOwn) {
      const publish = () => actForClub(model.clubId, () => openCreatePost({ action: 'create' }));
      return { buttonText: '发布活动', onAction: publish };
    }
    // A visitor with an empty finished list has no other tab worth trying, so the way on leads out
    // of this club.
    if (shownTab === 'finished')
      return { buttonText: '去找人一起玩', onAction: showCampaignsOfCity };
    // Uses select and not model.selectTab, so the scroll position is corrected as it is after a
    // tap on the tab.
    return { buttonText: '看看已结束的', onAction: () => select('finished') };
  }

  // The key on PagedItemList makes React mount a fresh list for each tab, so no state inside the
  // component carries over from one tab to the other.
  return (
    <section ref={section} className={styles.campaigns}>
      <div className={styles.tabBar}>
        <h2>{isOwn ? '我' : 'TA'}发布的活动</h2>
        <div role="tablist" onKeyDown={chooseTabByKey}>
          {tabs.map(([tab, name]) => (
            <button
              key={tab}
              type="button"
              role="tab"
              aria-selected={tab === shownTab}
              onClick={() => select(tab)}
            >
              <span>{name}</span>
            </button>
          ))}
        </div>
      </div>
      <PagedItemList
        key={shownTab}
        className={styles.cards}
        model={campaigns}
        row={CampaignRow}
        getKey={getCampaignId}
        loading={<CampaignsSkeleton />}
        empty={<NoCampaigns {...getWayOn()} />}
        error={
          <div className={styles.state}>
            <ErrorStateView failure={campaigns.viewState} onRetry={onRetry} />
          </div>
        }
        end={<NoMoreBanner />}
      />
    </section>
  );
}

/**
 * Declared at module level so that its identity is the same in each render. A component created
 * inside ClubCampaignTabs would be a new type each time, and React would remount the rows.
 */
export function CampaignRow({ item }: RowProps<CampaignItem>) {
  return (
    <div className={styles.card}>
      <FeedItemCard {...item} />
    </div>
  );
}

export const getCampaignId = ({ campaign }: CampaignItem) => campaign.id;

/**
 * Shares the card styles with the real rows, so the placeholders take the same frame. ClubSkeleton
 * uses it too, before there is a model.
 */
export function CampaignsSkeleton() {
  return (
    <Skeleton className={styles.cards} count={2}>
      <div className={styles.card}>
        <FeedItemCardSkeleton />
      </div>
    </Skeleton>
  );
}

/**
 * The props are spread into EmptyStateView, so the names must match what that component takes.
 */
interface WayOn {
  buttonText: string;
  onAction: () => unknown;
}

const NoCampaigns = (wayOn: WayOn) => (
  <div className={styles.state}>
    <EmptyStateView title="还没有Peltra过~" message="宅家多无聊，Peltra就好玩~" {...wayOn} />
  </div>
);
