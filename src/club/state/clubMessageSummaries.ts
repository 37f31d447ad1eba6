import { streamCachedRequest } from '#/data/cachedRequest';
import { peltraClient } from '#/data/clients';
import { awaitWithRetryPolicy } from '#/data/retry';
import { storedMessage } from '#/data/storedMessage';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import { type ViewState, wrapAsViewState } from '#/data/viewState';
import {
  type ListClubMessageSummaryResponse,
  ListClubMessageSummaryResponseSchema,
} from '#/proto/gen/peltra/club_pb';

/**
 * The unread messages of all clubs that the user works for: first the stored ones, then the current ones. Retries for a
 * while, and calls `onFailedTry` after each failure.
 */
export function streamClubMessageSummaries(
  cache: KeyValueBox,
  signal: AbortSignal,
  onFailedTry: (error: unknown) => void,
): AsyncIterable<ViewState<ListClubMessageSummaryResponse>> {
  const client = peltraClient();
  const ask = () =>
    client.callListClubMessageSummary().catch((error) => {
      onFailedTry(error);
      throw error;
    });
  return streamCachedRequest({
    policy: 'cacheNetworkStream',
    fetcher: () =>
      wrapAsViewState(awaitWithRetryPolicy(ask, { strategy: 'timeOut', intervalMs: 2000 }, signal)),
    ...storedMessage(ListClubMessageSummaryResponseSchema, cache, 'clubs_messages'),
  });
}
