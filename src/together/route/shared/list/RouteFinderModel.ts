import { wrapAsViewState } from '#/data/viewState';
import type { GeoPoint } from '#/platform/location/geoPoint';
import { type RouteCategory, RouteCategoryType } from '#/proto/gen/route_pb';
import {
  ensureCurrentCity,
  findStartingPlace,
  followStartingPlace,
} from '#/together/location/shared/startingPlace';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { fetchRouteConfig } from '../routeConfig';
import { RouteCardsModel } from './RouteCardsModel';

const walkedTypes: readonly RouteCategoryType[] = [
  RouteCategoryType.HIKING,
  RouteCategoryType.CITY_WALK,
];

/** Finds routes by their category and by a word. The list always follows the search box. */
export class RouteFinderModel extends BaseViewModel {
  categories: readonly RouteCategory[] = [];
  category: RouteCategory | undefined;
  /** What stands in the search box. */
  text = '';
  isSearching = false;
  /** None until it is known which categories there are. */
  list: RouteCardsModel | undefined;
  /** The phone may have had no network. */
  hasMissedCategories = false;

  private near = findStartingPlace().position;
  /** By their categories: whoever comes back to one finds their place. */
  private readonly lists = new Map<string | undefined, RouteCardsModel>();

  override onStart(): void {
    this.track(followStartingPlace(({ position }) => this.moveTo(position)));
    this.track(() => this.forgetLists());
    ensureCurrentCity();
    void this.loadCategories();
  }

  readonly loadCategories = async (): Promise<void> => {
    this.list = undefined;
    this.notify();
    const { data } = await wrapAsViewState(fetchRouteConfig());
    if (this.isDisposed) return;
    this.hasMissedCategories = !data;
    if (!data) showTextToast('没有加载出来，请稍后重试');
    this.categories = data?.routeCategories.filter(({ type }) => walkedTypes.includes(type)) ?? [];
    this.showCategory(this.categories[0]);
  };

  /** For a list that has failed. */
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

  /** Whatever the person does next, they see what they have asked for. */
  readonly leaveSearch = (): void => {
    if (!this.isSearching) return;
    this.isSearching = false;
    this.showList();
  };

  /** Whoever hasn't asked for anything yet sees what they have searched for before. */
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

  /** The nearest routes come first, so all lists are others from there. */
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
