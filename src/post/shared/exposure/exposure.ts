import { peltraClient } from '#/data/clients';
import { awaitWithRetryPolicy } from '#/data/retry';

/** What the backend counts the views of. */
export interface ExposureItem {
  kind: 'post' | 'campaign';
  id: string;
}

export interface ExposedCard {
  postId?: string | undefined;
  campaignId?: string | undefined;
}

/** A card that shows a post with its campaign stands for the post. */
export function exposureItemOf(card: ExposedCard): ExposureItem | undefined {
  if (card.postId) return { kind: 'post', id: card.postId };
  if (card.campaignId) return { kind: 'campaign', id: card.campaignId };
  return undefined;
}

/** Nobody waits for the report, and nobody hears when it fails. */
export function reportExposure({ kind, id }: ExposureItem): void {
  const client = peltraClient();
  awaitWithRetryPolicy(
    () =>
      client.callReportExposure({
        choice: { case: kind === 'post' ? 'postId' : 'campaignId', value: id },
      }),
    {
      strategy: 'numberOfRetries',
      intervalMs: 200,
    },
  ).catch((error) => console.debug('exposure not reported:', error));
}
