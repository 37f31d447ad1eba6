import { peltraClient } from '#/data/clients';
import { FavoriteTargetType } from '#/proto/gen/peltra/campaign_reading_pb';

/** Remembers that the person has looked at a route. Nobody waits for it. */
export function favoriteRoute(routeId: string): void {
  peltraClient()
    .callCreateFavorite({ targetType: FavoriteTargetType.ROUTE, targetId: routeId })
    .catch((error) => console.debug('route not remembered:', error));
}
