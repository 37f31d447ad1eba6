import { findRoute } from '../rules/routes.ts';
import { carriedPhone } from '../walker/carriedPhone.ts';
import type { WorldDatabase } from '../world/index.ts';
import { walkOf } from '../world/routes.ts';

export const listRoutes = ({ routes }: WorldDatabase) =>
  routes.all().map(({ id, title }) => ({ id, title }));

/** The sensor data of a phone on its way along a route, starting now. `speed` is in metres per second. */
export const takeRoute = (
  { routeId, speed }: { routeId: string; speed: number },
  database: WorldDatabase,
) =>
  carriedPhone({
    line: walkOf(findRoute(database, routeId)).points,
    speed,
    drift: 2,
    seed: routeId,
    startedAt: Date.now(),
  });
