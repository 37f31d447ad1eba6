import { routeClient } from '#/data/clients';
import type { FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import { fetchRouteCards, type RouteQuery, toRouteCardItem } from '../fetchRouteCards';
import type { RouteCardItem } from '../RouteCardItem';

export type RouteSearch = Pick<RouteQuery, 'near' | 'categoryId'> & { keyword: string };

/** The results of one search, loaded in pages. Each category and keyword has its own model. */
export class RouteCardsModel extends CursorPagedViewModel<RouteCardItem> {
  protected override readonly hasFailureToast = true;

  constructor(readonly search: RouteSearch) {
    super();
  }

  /** Reloads the changed routes in the list. */
  readonly refreshRoutes = (changedIds: readonly string[]): Promise<void> =>
    this.replaceItems(
      ({ id }) => changedIds.includes(id),
      async ({ id, isRecentlyUsed }) => {
        const { route } = await routeClient().callGetRoute({ id });
        return route && toRouteCardItem(route, isRecentlyUsed);
      },
    );

  protected fetchPage(cursor: string, limit: number): Promise<FetchedPage<RouteCardItem>> {
    return fetchRouteCards({ ...this.search, cursor, limit });
  }
}
