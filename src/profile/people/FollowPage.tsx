/*
 * Shows one of two lists, the followed people or the followers, of the user or of someone else.
 * The route arguments choose the texts and what the view model loads. Pulling down reloads the
 * whole list, while an announced change goes through the model's narrower update.
 */
import { showCampaignsOfCity } from '#/feed/routes';
import type { PageProps } from '#/navigation/routeDef';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { Page } from '#/widgets/controls/Page';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import type { FollowPageRouteArgs } from '../routes';
import { UserListSkeleton, UserListTile } from '../shared/UserListTile';
import { FollowListViewModel } from './FollowListViewModel';

/**
 * The keys are the values of `type` in the route arguments, so the lookup in the page finds an
 * entry for both lists.
 */
const texts = {
  following: {
    title: '关注',
    empty: '还没有关注任何人',
    advice: '参加活动，关注你喜欢的人哦~',
  },
  follower: {
    title: '粉丝',
    empty: '还没有粉丝',
    advice: '参加活动，让更多人关注你哦~',
  },
};

export default function FollowPage({ args }: PageProps<FollowPageRouteArgs>) {
  const model = usePageViewModel(() => new FollowListViewModel(args));
  // Takes `refreshPeople` and not `refresh`, since it uses the changed ids to spare a long list
  // the full reload.
  useRefreshAfterChange('person', model.refreshPeople);
  const { title, empty, advice } = texts[args.type];
  return (
    <Page title={`${model.isOwn ? '我' : 'TA'}的${title}`}>
      <RefreshableListView onRefresh={model.refresh}>
        <PagedItemList
          model={model}
          row={PersonRow}
          getKey={getPersonId}
          loading={<UserListSkeleton />}
          empty={
            <EmptyStateView
              title={empty}
              message={model.isOwn ? advice : undefined}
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

/**
 * Declared below the page but read only when it renders, after the module has run. At module level
 * it stays the same function between renders.
 */
const getPersonId = ({ id }: UserBaseProfile) => id;

/**
 * Also at module level: declared inside the page, it would be a new component on each render, and
 * React would mount the rows again.
 */
function PersonRow({ item }: RowProps<UserBaseProfile>) {
  return <UserListTile user={item} />;
}
