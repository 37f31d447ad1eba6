/*
 * Looks up posts and campaigns for the other method files and works out where a post stands in
 * time. The finders throw a 404 rather than return undefined, so callers use the result without a
 * check. The time helpers read just the post, because its groups share the post's start and end.
 */
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import { ApiError, type Call } from '../call.ts';
import { hasBegun, isOver } from '../rules/campaigns.ts';
import type { Campaign, Post } from '../world/campaigns.ts';

export function findPost(id: string, { database }: Call): Post {
  const post = database.posts.get(id);
  if (!post) throw new ApiError(404, 'POST_NOT_FOUND', '没有找到这个活动');
  return post;
}

export function findCampaign(id: string, { database }: Call): Campaign {
  const campaign = database.campaigns.get(id);
  if (!campaign) throw new ApiError(404, 'CAMPAIGN_NOT_FOUND', '没有找到这个活动');
  return campaign;
}

export const listGroups = (post: Post, { database }: Call): Campaign[] =>
  database.campaigns.filter(({ postId, isRemoved }) => postId === post.id && !isRemoved);

/**
 * A post that hasn't begun counts as `ONGOING` too.
 */
export const statusOf = (post: Post) =>
  isOver(post) ? CampaignStatus.ENDED : CampaignStatus.ONGOING;

interface TimeRange {
  start?: Timestamp;
  end?: Timestamp;
}

export function startsWithin(range: TimeRange | undefined, { startsAt }: Post): boolean {
  // Timestamps carry seconds as a bigint and `startsAt` is in milliseconds, hence the conversion.
  // A missing bound becomes 0 or infinity, and both bounds are inclusive.
  const from = Number(range?.start?.seconds ?? 0) * 1000;
  const to = Number(range?.end?.seconds ?? Number.POSITIVE_INFINITY) * 1000;
  return startsAt >= from && startsAt <= to;
}

/** Sorts posts to come first, the next one on top, then running ones, then past ones, newest first. */
export function positionInTime(post: Post): [stage: number, time: number] {
  // Adds up to 0 before the start, 1 while running and 2 after the end. Past posts that started at
  // 100 and 200 get [2, -100] and [2, -200], so the later one sorts first.
  const stage = Number(hasBegun(post)) + Number(isOver(post));
  return [stage, stage === 0 ? post.startsAt : -post.startsAt];
}
