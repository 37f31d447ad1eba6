import { RouteCategoryType } from '#/proto/gen/route_pb';

export type RouteTab = 'reports' | 'points' | 'tracks';

interface RouteFacts {
  reportCount: number;
  pointCount: number;
  /** Of those who walked it, as many as are here. */
  walkCount: number;
  hasMoreWalks: boolean;
  /** Unknown until the backend has told it, and without a network. */
  type: RouteCategoryType | undefined;
  isDownloaded: boolean;
}

/** Streets need no track; whoever has taken a route along gets its own one in any case. */
export function listRouteTabs(facts: RouteFacts): { tab: RouteTab; name: string }[] {
  const { reportCount, pointCount, walkCount, hasMoreWalks, type, isDownloaded } = facts;
  const hasTracks = type === undefined ? isDownloaded : type === RouteCategoryType.HIKING;
  const tabs: { tab: RouteTab; name: string }[] = [
    { tab: 'reports', name: nameWithCount('路线情报', reportCount) },
    { tab: 'points', name: nameWithCount('路线详情', pointCount) },
  ];
  // The first one is the route's own.
  const trackCount = `${walkCount + 1}${hasMoreWalks ? '+' : ''}`;
  if (hasTracks) tabs.push({ tab: 'tracks', name: `路线轨迹·${trackCount}` });
  return tabs;
}

const nameWithCount = (name: string, count: number) => (count > 0 ? `${name}·${count}` : name);
