import type { GeoPoint } from '#/platform/location/geoPoint';
import type { LabelCategory } from '#/proto/gen/route_pb';

/** A route as lists and maps show it. */
export interface RouteCardItem {
  id: string;
  coverUrl: string;
  title: string;
  lengthMetres: number;
  /** In GCJ-02; none when the backend names no place. */
  start: GeoPoint | undefined;
  isRecentlyUsed: boolean;
  totalSeconds: number;
  avatarUrls: readonly string[];
  userCount: number;
  /** Stars; 0 for none. */
  difficulty: number;
  climbMetres: number;
  maintainerCount: number;
  categories: readonly LabelCategory[];
}
