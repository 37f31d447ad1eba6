import type { GeoPoint } from '#/platform/location/geoPoint';
import type { LabelCategory } from '#/proto/gen/route_pb';

/** A route for lists and maps. */
export interface RouteCardItem {
  id: string;
  coverUrl: string;
  title: string;
  lengthMetres: number;
  /** In GCJ-02. Undefined when the backend sends no place. */
  start: GeoPoint | undefined;
  isRecentlyUsed: boolean;
  totalSeconds: number;
  avatarUrls: readonly string[];
  userCount: number;
  /** In stars. 0 for no rating. */
  difficulty: number;
  climbMetres: number;
  maintainerCount: number;
  categories: readonly LabelCategory[];
}
