import { wrapAsViewState } from '#/data/viewState';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { type RouteCategory, RouteCategoryType } from '#/proto/gen/route_pb';
import {
  ensureCurrentCity,
  findStartingPlace,
  followStartingPlace,
} from '#/together/location/shared/startingPlace';
import { showLoadFailure } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { fetchRouteConfig } from '../routeConfig';
import { RouteCardsModel } from './RouteCardsModel';

const walkedTypes: readonly RouteCategoryType[] = [
  RouteCategoryType.HIKING,
  RouteCategoryType.CITY_WALK,
];

/** Finds routes by category and keyword. The list always matches the search box. */
export class RouteFinderModel extends BaseViewModel {
  categories: readonly RouteCategory[] = [];
  category: RouteCategory | undefined;
  /** The text in the search box. */
  text = '';
  isSearching = false;
  /** Undefined until the categories are loaded. */
  list: RouteCardsModel | undefined;
  /** True after the categories failed to load. */
  hasMissedCategories = false;

  private near = findStartingPlace().position;
  /** The list of each category, so that a list keeps its loaded pages. */
  private readonly lists = new Map<string | undefined, RouteCardsModel>();

  override onStart(): void {
    this.track(followStartingPlace(({ position }) => this.moveTo(position)));
    this.track(() => this.forgetLists());
    ensureCurrentCity();
    void this.loadCategories();
  }

  readonly loadCategories = async (): Promise<void> => {
    const { data } = await wrapAsViewState(fetchRouteConfig());
    if (this.isDisposed) return;
    if (!data && !this.hasMissedCategories) showLoadFailure();
    this.hasMissedCategories = !data;
    this.categories = data?.routeCategories.filter(({ type }) => walkedTypes.includes(type)) ?? [];
    const [category] = this.categories;
    if (!this.hasHistory) return this.showCategory(category);
    // The user is typing. The list follows when they leave the search box.
    this.category = category;
    this.notify();
  };

  /** Call after a failure. */
  readonly tryAgain = (): Promise<void> | undefined =>
    this.hasMissedCategories ? this.loadCategories() : this.list?.reloadViewState();

  readonly selectCategory = (category: RouteCategory): void => {
    if (category === this.category) this.leaveSearch();
    else this.showCategory(category);
  };

  readonly enterSearch = (): void => {
    this.isSearching = true;
    this.notify();
  };

  readonly changeText = (text: string): void => {
    this.text = text;
    this.isSearching = true;
    if (text) this.notify();
    else this.showList();
  };

  /** Shows the results for the text in the search box, also if it wasn't submitted. */
  readonly leaveSearch = (): void => {
    if (!this.isSearching) return;
    this.isSearching = false;
    this.showList();
  };

  /** True while the search box is in use and the list shows no search yet. */
  get hasHistory(): boolean {
    return this.isSearching && !this.list?.search.keyword;
  }

  private showCategory(category: RouteCategory | undefined): void {
    this.category = category;
    this.isSearching = false;
    this.showList();
  }

  private showList(): void {
    const { near, list: shown } = this;
    const categoryId = this.category?.id;
    const keyword = this.text.trim();
    this.notify();
    const isShown = shown?.search.categoryId === categoryId && shown?.search.keyword === keyword;
    if (isShown && shown?.search.near === near && shown.viewState.state !== 'failed') return;

    if (shown?.search.keyword) shown.dispose();
    const kept = keyword ? undefined : this.lists.get(categoryId);
    const list = kept ?? new RouteCardsModel({ near, categoryId, keyword });
    if (!keyword) this.lists.set(categoryId, list);
    if (!list.isBusy && !list.viewState.data?.items.length) void list.reloadViewState();
    this.list = list;
  }

  /** Lists are sorted by distance, so a new position needs new lists. */
  private moveTo(near: GeoPoint): void {
    this.near = near;
    if (!this.list) return;
    this.forgetLists();
    this.showList();
  }

  private forgetLists(): void {
    for (const list of [...this.lists.values(), this.list]) list?.dispose();
    this.lists.clear();
  }
}
