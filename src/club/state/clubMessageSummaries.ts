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
 * What waits for the person in each club they work for: first as last seen, then fresh. Several tries
 * may take a while, so `onFailedTry` hears of each that fails.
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
