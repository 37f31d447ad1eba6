import { peltraClient } from '#/data/clients';
import { FavoriteTargetType } from '#/proto/gen/peltra/campaign_reading_pb';

/** Tells the backend that the user has opened a route. Failures are ignored. */
export function favoriteRoute(routeId: string): void {
  peltraClient()
    .callCreateFavorite({ targetType: FavoriteTargetType.ROUTE, targetId: routeId })
    .catch((error) => console.debug('route not remembered:', error));
}
