import { timestampFromDate, timestampMs } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { ApiCallError } from '#/data/errors';
import type { SentCampaign } from './campaignDraft';

/** By so much the clocks of phone and backend may differ. */
const clockToleranceMs = 5 * 60_000;

/** A refusal is an answer. After anything else the backend may have done what it was asked. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof ApiCallError && error.httpStatus >= 400 && error.httpStatus < 500;

/** The post that an unanswered try has made after all. */
export async function findSentCampaign(
  clubId: string,
  { title, start, sentAt }: SentCampaign,
): Promise<string | undefined> {
  const startTime = timestampFromDate(start);
  const request = {
    id: clubId,
    keyWord: title,
    timeRange: { start: startTime, end: startTime },
    pagination: { limit: 20 },
  };
  const { items } = await peltraClient().callListCampaignsByCreatorId(request, { clubId });
  const earliest = sentAt.getTime() - clockToleranceMs;
  const found = items.find(
    ({ post }) =>
      post?.title === title && post.createTime && timestampMs(post.createTime) >= earliest,
  );
  return found?.post?.id;
}
