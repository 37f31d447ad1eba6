/*
 * Shows the results of one search as two tabs, clubs and campaigns, and sums them up in a line of
 * text. Both parts read the same two models from SearchResults, so the summary and the lists
 * follow the same loading state. ResultList holds what the tabs have in common, such as the
 * skeleton, the empty state and the refresh, and takes the row, the key and the skeleton card from
 * its caller.
 */
import { ClubCard } from '#/club/shared/ClubCard';
import { ClubCardSkeleton } from '#/club/shared/ClubCardSkeleton';
import type { ViewState } from '#/data/viewState';
import { FeedItemCard } from '#/post/shared/FeedItemCard';
import { FeedItemCardSkeleton } from '#/post/shared/FeedItemCardSkeleton';
import type { SearchPostResponse_Item } from '#/proto/gen/peltra/campaign_reading_pb';
import type { SearchClubResponse_Item } from '#/proto/gen/peltra/club_pb';
import { SwipedTabs } from '#/widgets/controls/SwipedTabs';
import { ItemList, type RowProps } from '#/widgets/list/ItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { useRefreshAfterChange, useViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { SearchResults, SearchResultsModel } from './ClubPostSearchModel';
import styles from './search.module.css';

interface SearchResultTabsProps {
  results: SearchResults;
  /** Called by the button of an empty result. */
  onSearchAgain: () => void;
  selectedIndex: number;
  onSelect: (index: number) => void;
}

/**
 * The order of the tabs is part of a contract: searchClubsAndPosts resolves with 0 for clubs and 1
 * for campaigns, and the page selects a tab by that number. Change both places together.
 */
export function SearchResultTabs({ results, onSearchAgain, ...selection }: SearchResultTabsProps) {
  return (
    <SwipedTabs names={['俱乐部', '活动']} {...selection}>
      <ResultList
        results={results.clubs}
        row={ClubRow}
        getKey={clubIdOf}
        cardSkeleton={<ClubCardSkeleton />}
        onSearchAgain={onSearchAgain}
      />
      <ResultList
        results={results.posts}
        row={PostRow}
        getKey={campaignIdOf}
        cardSkeleton={<FeedItemCardSkeleton />}
        onSearchAgain={onSearchAgain}
      />
    </SwipedTabs>
  );
}

/** Read by screen readers when the results arrive. */
export function ResultSummary({ results }: { results: SearchResults }) {
  const clubs = useViewModel(results.clubs).viewState;
  const posts = useViewModel(results.posts).viewState;
  // One unfinished list is enough to keep the loading text, so the counts are read out together
  // and not one by one.
  const isLoading = [clubs, posts].some(({ state }) => state === 'init' || state === 'loading');
  // With 3 clubs and no campaigns, this gives 俱乐部：3个；活动：无搜索结果.
  return isLoading ? '加载中' : `俱乐部：${summarise(clubs)}；活动：${summarise(posts)}`;
}

function summarise(found: ViewState<unknown[]>): string {
  // Comes first, as a failed search without data would otherwise be announced as one that found
  // nothing.
  if (found.state === 'failed') return '加载失败';
  return found.data?.length ? `${found.data.length}个` : '无搜索结果';
}

/**
 * Shared by the skeleton and the list, so the cards keep their distance when the results replace
 * the placeholders.
 */
const cardGap = 12;

/**
 * Item ties the model, the row and the key together: the compiler refuses club results with a row
 * for campaigns.
 */
interface ResultListProps<Item> {
  results: SearchResultsModel<Item>;
  row: (props: RowProps<Item>) => React.ReactNode;
  getKey: (item: Item) => string;
  cardSkeleton: React.ReactNode;
  onSearchAgain: () => void;
}

function ResultList<Item>({
  results,
  cardSkeleton,
  onSearchAgain,
  ...rows
}: ResultListProps<Item>) {
  // Each list listens to both kinds of change, so a changed campaign also refreshes the clubs, and
  // a changed club the campaigns.
  useRefreshAfterChange('campaign', results.refresh);
  useRefreshAfterChange('club', results.refresh);
  return (
    <ViewModelHost
      model={results}
      loading={
        <Skeleton className={styles.results} count={4} gap={cardGap}>
          {cardSkeleton}
        </Skeleton>
      }
      empty={
        <EmptyStateView
          title="无搜索结果"
          message="Peltra小伙伴努力录入中~"
          buttonText="换个词试试"
          onAction={onSearchAgain}
        />
      }
    >
      {(items) => (
        <ItemList
          className={styles.results}
          items={items}
          model={results}
          gap={cardGap}
          {...rows}
        />
      )}
    </ViewModelHost>
  );
}

const clubIdOf = ({ club }: SearchClubResponse_Item) => club?.id ?? '';
/**
 * The key is the campaign's id, not the post's. An item without a campaign gets ''.
 */
const campaignIdOf = ({ campaign }: SearchPostResponse_Item) => campaign?.id ?? '';

function ClubRow({ item }: RowProps<SearchClubResponse_Item>) {
  return <ClubCard item={item} />;
}

function PostRow({ item: { post, campaign } }: RowProps<SearchPostResponse_Item>) {
  // Gives undefined if either message is unset, which React draws as nothing.
  return post && campaign && <FeedItemCard post={post} campaign={campaign} />;
}
