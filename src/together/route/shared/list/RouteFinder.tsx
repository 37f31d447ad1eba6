/*
 * Lets the person find a route by category or keyword and shows the results as an endless list.
 * `RouteFinderModel` holds the category, the text and the current list, while this component
 * connects it to the field, the search history and the map. Focusing the field enters the search,
 * and `showFound` or a collapsed panel leaves it. The body shows either the history, a skeleton
 * while there is no list yet, or the list.
 */
import { Search } from 'lucide-react';
import {
  createContext,
  type FormEvent,
  useContext,
  useEffect,
  useEffectEvent,
  useRef,
} from 'react';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import { SearchHistory } from '#/search/shared/SearchHistory';
import { SearchHistoryModel } from '#/search/shared/SearchHistoryModel';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { TextField } from '#/widgets/input/TextField';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { StateView } from '#/widgets/stateViews/StateView';
import { useRetryOnline } from '#/widgets/stateViews/useRetryOnline';
import { usePageViewModel, useRefreshAfterChange, useViewModel } from '#/widgets/viewModel/hooks';
import { favoriteRoute } from '../favoriteRoute';
import type { RouteCardItem } from '../RouteCardItem';
import trailUrl from './assets/trail.svg';
import { RouteCard } from './RouteCard';
import type { RouteCardsModel } from './RouteCardsModel';
import { RouteCardsSkeleton } from './RouteCardsSkeleton';
import { RouteFinderModel } from './RouteFinderModel';
import styles from './routeFinder.module.css';

interface RouteFinderProps {
  /** The state of the `RestingPanel` around it. Collapsing the panel ends the search. */
  isExpanded: boolean;
  /** Tells the map the selected category. Undefined for all categories. */
  onCategory: (categoryId: string | undefined) => unknown;
  onRouteTap: (item: RouteCardItem) => unknown;
}

/**
 * `PagedItemList` takes a component as `row`, so the tap handler reaches the rows through this
 * context. A row component created inside `RouteFinder` would be a new type at each render and
 * remount the rows.
 */
const RouteTapContext = createContext<RouteFinderProps['onRouteTap']>(() => {});

/** Routes of a category or a search, the nearest first. Fills a `RestingPanel`. */
export function RouteFinder({ isExpanded, onCategory, onRouteTap }: RouteFinderProps) {
  const model = usePageViewModel(() => new RouteFinderModel());
  const history = usePageViewModel(() => new SearchHistoryModel('routeListSearchHistory', 50));
  const { categories, category, text, hasHistory, list } = model;
  const body = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLInputElement>(null);

  // Lets the effect below call the latest `onCategory` without running again whenever the parent
  // passes a new function.
  const tellCategory = useEffectEvent(onCategory);
  const isReady = list !== undefined;
  useEffect(() => {
    if (isReady) tellCategory(category?.id);
  }, [isReady, category]);
  // Undefined unless the categories failed to load, so going online or returning to the page
  // repeats no successful request.
  const retryCategories = model.hasMissedCategories ? model.loadCategories : undefined;
  useRetryOnline(retryCategories);
  useRefreshOnReturn(() => retryCategories?.());
  useRefreshAfterChange('route', (changedIds) => list?.refreshRoutes(changedIds));
  useEffect(() => {
    if (!isExpanded) model.leaveSearch();
  }, [model, isExpanded]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is new there begins at its top
  useEffect(() => {
    body.current?.scrollTo({ top: 0 });
  }, [list, hasHistory, isExpanded]);

  // Tells the category directly, because the effect above runs only when the category or the
  // readiness changes, and a retry changes neither.
  function tryAgain() {
    // The map has probably failed too, so reload it.
    onCategory(category?.id);
    return model.tryAgain();
  }

  function changeText(next: string) {
    model.changeText(next);
    // After clearing the text, the person can type the next word at once. `preventScroll` keeps
    // the page from jumping to the field.
    if (!next) field.current?.focus({ preventScroll: true });
  }

  function submit(event: FormEvent) {
    event.preventDefault();
    // Ends the composition of the input method, so that the field contains the whole text.
    field.current?.blur();
    // Read from the field and not from `text`, since a change caused by the blur isn't in the
    // `text` of this render yet.
    const keyword = field.current?.value.trim() ?? '';
    showFound(keyword);
    // An empty keyword still shows the unfiltered list, but isn't worth an entry in the history.
    if (keyword) void history.add(keyword);
  }

  // Shared by submitting, tapping an old keyword and showing all routes, which passes an empty
  // keyword. The field loses focus because focusing it is what enters the search.
  function showFound(keyword: string) {
    field.current?.blur();
    model.changeText(keyword);
    model.leaveSearch();
  }

  return (
    <div className={styles.finder}>
      <div className={styles.head}>
        <TextTabBar
          className={styles.categories}
          items={categories}
          selectedIndex={category ? categories.indexOf(category) : 0}
          onSelect={(index) => {
            const selected = categories[index];
            if (selected) model.selectCategory(selected);
          }}
        />
        <search>
          <form className={styles.search} onSubmit={submit}>
            <Search className={styles.searchIcon} size={18} aria-hidden />
            <TextField
              ref={field}
              className={styles.field}
              value={text}
              onChange={changeText}
              onFocus={model.enterSearch}
              placeholder="搜索起点/途经点/目的地..."
              aria-label="搜索路线"
              enterKeyHint="search"
              canClear
            />
          </form>
        </search>
      </div>
      <div ref={body} className={styles.body}>
        {hasHistory && (
          <div className={styles.history}>
            <SearchHistory
              keywords={history.keywords}
              onSearch={showFound}
              onClear={history.clear}
            />
          </div>
        )}
        {!hasHistory && !list && <RouteCardsSkeleton />}
        {!hasHistory && list && (
          <RouteTapContext value={onRouteTap}>
            <PagedItemList
              className={styles.cards}
              model={list}
              row={RouteRow}
              getKey={getRouteId}
              gap={12}
              loading={<RouteCardsSkeleton />}
              error={<FailedList list={list} onRetry={tryAgain} />}
              empty={<NoRoutes onShowAll={text ? () => showFound('') : undefined} />}
              end={<NoMoreBanner />}
            />
          </RouteTapContext>
        )}
      </div>
    </div>
  );
}

function RouteRow({ item }: RowProps<RouteCardItem>) {
  const onRouteTap = useContext(RouteTapContext);
  return (
    <RouteCard
      route={item}
      onTap={() => {
        // Returns without waiting for the backend, so a slow or failed request doesn't hold up the
        // tap.
        favoriteRoute(item.id);
        onRouteTap(item);
      }}
    />
  );
}

const getRouteId = ({ id }: RouteCardItem) => id;

/**
 * A component of its own, so that it can subscribe to the list and pass on its current failure.
 */
function FailedList({ list, onRetry }: { list: RouteCardsModel; onRetry: () => unknown }) {
  const { viewState } = useViewModel(list);
  return <ErrorStateView failure={viewState} onRetry={onRetry} />;
}

/**
 * `onShowAll` is given only when the field has text. Then the message suggests another word or
 * category, and the button searches again with an empty keyword. Otherwise the message says that
 * nearby routes are still being explored.
 */
function NoRoutes({ onShowAll }: { onShowAll: (() => void) | undefined }) {
  return (
    <StateView
      picture={trailUrl}
      title="还没有数据"
      message={onShowAll ? '换个词，或者换个分类试试' : '附近的路线还在勘察中'}
      buttonText="看看全部路线"
      onAction={onShowAll}
    />
  );
}
