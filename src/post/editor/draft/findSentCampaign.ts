import { timestampFromDate, timestampMs } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import type { SentCampaign } from './campaignDraft';

/** The clocks of phone and backend may differ by this much. */
const clockToleranceMs = 5 * 60_000;
const pauseMs = 2000;

export interface FoundCampaign {
  postId: string;
  /** The request that has probably created it. */
  sent: SentCampaign;
  /** True if its text is another one: it may be a colleague's campaign. */
  isDoubtful: boolean;
}

/**
 * Finds the campaign that an earlier request has created. Waits as long as it may still arrive: the app may have been
 * restarted, or another tab has sent it. `readSent` is asked again each time, since that tab may learn the result.
 */
export async function awaitSentCampaign(
  clubId: string,
  readSent: () => Promise<SentCampaign | undefined>,
  onWait: () => void,
): Promise<FoundCampaign | undefined> {
  for (let isFirst = true; ; isFirst = false) {
    const sent = await readSent();
    if (!sent) return undefined;
    const found = await findSentCampaign(clubId, sent);
    if (found) return found;
    const isOver = Math.abs(Date.now() - sent.sentAt.getTime()) >= onceOnlyTimeoutMs;
    if (sent.hasFailed || isOver) return undefined;
    if (isFirst) onWait();
    await new Promise((resolve) => setTimeout(resolve, pauseMs));
  }
}

/** A club may announce several campaigns with the same title and time, for instance at two places. */
async function findSentCampaign(
  clubId: string,
  sent: SentCampaign,
): Promise<FoundCampaign | undefined> {
  const { draft, sentAt } = sent;
  const title = draft.title.trim();
  const startTime = draft.start && timestampFromDate(draft.start);
  const request = {
    id: clubId,
    keyWord: title,
    // One that is over or called off can't be changed any more: then the draft is another campaign.
    isFinished: false,
    timeRange: { start: startTime, end: startTime },
    pagination: { limit: 20 },
  };
  const { items } = await peltraClient().callListCampaignsByCreatorId(request, { clubId });
  const earliest = sentAt.getTime() - clockToleranceMs;
  const found = items.filter(
    ({ post }) =>
      post?.title === title &&
      post.poi?.name === draft.location?.name &&
      post.createTime &&
      timestampMs(post.createTime) >= earliest,
  );
  const exact = found.find(({ post }) => post?.content === draft.content);
  const postId = (exact ?? found[0])?.post?.id;
  return postId ? { postId, sent, isDoubtful: !exact } : undefined;
}
