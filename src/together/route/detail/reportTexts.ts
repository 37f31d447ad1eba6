/*
 * Builds the short texts on a report: its comments and its distance.
 */
import type { ListIntelligenceResponse_Item } from '#/proto/gen/route_pb';
import { isAmount, noValue } from '#/widgets/format/numbers';

/** The number of comments on a report, and the latest one. */
export function describeComments({
  commentCount,
  latestComment,
}: Pick<ListIntelligenceResponse_Item, 'commentCount' | 'latestComment'>): string {
  // A count of 0 is falsy and gives way to the word for comments; an empty latest comment drops
  // out together with its separator.
  return [commentCount || '评论', latestComment].filter(Boolean).join('丨');
}

export function formatDistanceToPlace(metres: number): string {
  if (!isAmount(metres)) return noValue;
  return metres < 1000 ? `${metres.toFixed(0)}m` : `${(metres / 1000).toFixed(2)}km`;
}
