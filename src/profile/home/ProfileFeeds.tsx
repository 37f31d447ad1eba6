/*
 * Shows a person's campaigns and workouts as two paged lists behind a tab bar. `ProfileViewModel`
 * holds both feeds and which one is shown, so a tab press only calls `selectFeed` and the matching
 * list is rendered. Both lists share the same views for loading, empty, failed and finished.
 */
import { showCampaignsOfCity } from '#/feed/routes';
import errorUrl from '#/navigation/assets/error_common.svg';
import { showTogetherTab } from '#/together/recording/routes';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { StateView } from '#/widgets/stateViews/StateView';
import { useRetryOnline } from '#/widgets/stateViews/useRetryOnline';
import type { ProfileViewModel } from './ProfileViewModel';
import { CampaignRecordRow, RecordsSkeleton, WorkoutRecordRow } from './recordRows';
import styles from './records.module.css';

/** The campaigns and workouts of a person. */
export function ProfileFeeds({ model }: { model: ProfileViewModel }) {
  // `selectFeed` is called without the model in front of it, so it must be bound to the model. The
  // same goes for `refreshAll` below.
  const { isOwn, feeds, shownFeed, selectFeed } = model;
  // Spread into whichever list is shown. Only the owner gets a button on an empty list, and it
  // fits the open tab: looking for company for campaigns, starting a workout for workouts.
  const views = {
    loading: <RecordsSkeleton />,
    empty: <NoRecords wayOn={isOwn ? waysOn[shownFeed] : {}} />,
    error: <FailedRecords model={model} />,
    end: <p className={styles.end}>没有更多内容了</p>,
  };
  return (
    <section className={styles.feeds}>
      <TextTabBar
        className={styles.tabs}
        items={[{ name: `${isOwn ? '我' : 'TA'}玩过的` }, { name: '运动轨迹' }]}
        selectedIndex={shownFeed === 'campaigns' ? 0 : 1}
        onSelect={(index) => selectFeed(index === 0 ? 'campaigns' : 'workouts')}
      />
      {shownFeed === 'campaigns' ? (
        <PagedItemList
          model={feeds.campaigns}
          row={CampaignRecordRow}
          getKey={({ campaign }) => campaign.id}
          {...views}
        />
      ) : (
        <PagedItemList
          model={feeds.workouts}
          row={WorkoutRecordRow}
          getKey={({ workout }) => workout.id}
          {...views}
        />
      )}
    </section>
  );
}

/** The buttons of the empty lists. */
const waysOn = {
  campaigns: { buttonText: '去找人一起玩', onAction: showCampaignsOfCity },
  workouts: { buttonText: '去运动', onAction: showTogetherTab },
};

/**
 * `Partial` allows the empty object that is passed on other people's profiles, which leaves the
 * view without a button.
 */
function NoRecords({ wayOn }: { wayOn: Partial<typeof waysOn.campaigns> }) {
  return <EmptyStateView title="还没有动态~" message="来了这么久，还没发过Peltra..." {...wayOn} />;
}

function FailedRecords({ model }: { model: ProfileViewModel }) {
  const { feeds, shownFeed, refreshAll } = model;
  // Retries only the feed on screen, and only while this view is mounted. The button instead calls
  // `refreshAll`.
  useRetryOnline(() => feeds[shownFeed].refresh());
  // The part above has no button of its own.
  return (
    <StateView picture={errorUrl} title="页面加载失败" buttonText="重试" onAction={refreshAll} />
  );
}
