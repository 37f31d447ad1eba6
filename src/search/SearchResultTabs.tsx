import { ClubCard } from '#/club/shared/ClubCard';
import { FeedItemCard } from '#/post/shared/FeedItemCard';
import type { SearchPostResponse_Item } from '#/proto/gen/peltra/campaign_reading_pb';
import type { SearchClubResponse_Item } from '#/proto/gen/peltra/club_pb';
import { ItemList, type RowProps } from '#/widgets/list/ItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { SearchResults, SearchResultsModel } from './ClubPostSearchModel';
import { SwipedTabs } from './SwipedTabs';
import styles from './search.module.css';

interface SearchResultTabsProps {
  results: SearchResults;
  selectedIndex: number;
  onSelect: (index: number) => void;
}

export function SearchResultTabs({ results, ...selection }: SearchResultTabsProps) {
  return (
    <SwipedTabs names={['俱乐部', '活动']} {...selection}>
      <ResultList results={results.clubs} row={ClubRow} getKey={clubIdOf} />
      <ResultList results={results.posts} row={PostRow} getKey={campaignIdOf} />
    </SwipedTabs>
  );
}

interface ResultListProps<Item> {
  results: SearchResultsModel<Item>;
  row: (props: RowProps<Item>) => React.ReactNode;
  getKey: (item: Item) => string;
}

function ResultList<Item>({ results, ...rows }: ResultListProps<Item>) {
  useRefreshAfterChange('campaign', results.refresh);
  useRefreshAfterChange('club', results.refresh);
  return (
    <ViewModelHost
      model={results}
      empty={<EmptyStateView title="无搜索结果" message="Peltra小伙伴努力录入中~" />}
    >
      {(items) => (
        <ItemList className={styles.results} items={items} model={results} gap={12} {...rows} />
      )}
    </ViewModelHost>
  );
}

const clubIdOf = ({ club }: SearchClubResponse_Item) => club?.id ?? '';
const campaignIdOf = ({ campaign }: SearchPostResponse_Item) => campaign?.id ?? '';

function ClubRow({ item }: RowProps<SearchClubResponse_Item>) {
  return <ClubCard item={item} />;
}

function PostRow({ item: { post, campaign } }: RowProps<SearchPostResponse_Item>) {
  return post && campaign && <FeedItemCard post={post} campaign={campaign} />;
}
