import { peltraClient } from '#/data/clients';
import { awaitWithRetryPolicy } from '#/data/retry';

/** An item whose views the backend counts. */
export interface ExposureItem {
  kind: 'post' | 'campaign';
  id: string;
}

export interface ExposedCard {
  postId?: string | undefined;
  campaignId?: string | undefined;
}

/** A card with both ids counts as a view of the post. */
export function exposureItemOf(card: ExposedCard): ExposureItem | undefined {
  if (card.postId) return { kind: 'post', id: card.postId };
  if (card.campaignId) return { kind: 'campaign', id: card.campaignId };
  return undefined;
}

/** Runs in the background with retries. A failure is only logged. */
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
