import { RouteCategoryType } from '#/proto/gen/route_pb';

export type RouteTab = 'reports' | 'points' | 'tracks';

interface RouteFacts {
  reportCount: number;
  pointCount: number;
  /** The number of loaded tracks. */
  walkCount: number;
  hasMoreWalks: boolean;
  /** Undefined while loading and without a network. */
  type: RouteCategoryType | undefined;
  isDownloaded: boolean;
}

/** Routes along streets have no tab for tracks. If the type isn't known, only downloaded routes have it. */
export function listRouteTabs(facts: RouteFacts): { tab: RouteTab; name: string }[] {
  const { reportCount, pointCount, walkCount, hasMoreWalks, type, isDownloaded } = facts;
  const hasTracks = type === undefined ? isDownloaded : type === RouteCategoryType.HIKING;
  const tabs: { tab: RouteTab; name: string }[] = [
    { tab: 'reports', name: nameWithCount('路线情报', reportCount) },
    { tab: 'points', name: nameWithCount('路线详情', pointCount) },
  ];
  // Counts the route's own track, too.
  const trackCount = `${walkCount + 1}${hasMoreWalks ? '+' : ''}`;
  if (hasTracks) tabs.push({ tab: 'tracks', name: `路线轨迹·${trackCount}` });
  return tabs;
}

const nameWithCount = (name: string, count: number) => (count > 0 ? `${name}·${count}` : name);
