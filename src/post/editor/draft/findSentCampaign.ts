import { timestampFromDate, timestampMs } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import type { SentCampaign } from './campaignDraft';

/** The clocks of phone and backend may differ by this much. */
const clockToleranceMs = 5 * 60_000;
const pauseMs = 2000;

/**
 * The request that has created the post, if an earlier one has. Waits as long as it may still arrive: the app may have
 * been restarted, or another tab has sent it. `readSent` is asked again each time, since that tab may learn the result.
 */
export async function awaitSentCampaign(
  clubId: string,
  readSent: () => Promise<SentCampaign | undefined>,
  onWait: () => void,
): Promise<{ postId: string; sent: SentCampaign } | undefined> {
  for (let isFirst = true; ; isFirst = false) {
    const sent = await readSent();
    if (!sent) return undefined;
    const postId = await findSentCampaign(clubId, sent);
    if (postId) return { postId, sent };
    const isOver = Math.abs(Date.now() - sent.sentAt.getTime()) >= onceOnlyTimeoutMs;
    if (sent.hasFailed || isOver) return undefined;
    if (isFirst) onWait();
    await new Promise((resolve) => setTimeout(resolve, pauseMs));
  }
}

async function findSentCampaign(
  clubId: string,
  { draft, sentAt }: SentCampaign,
): Promise<string | undefined> {
  const title = draft.title.trim();
  const startTime = draft.start && timestampFromDate(draft.start);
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
