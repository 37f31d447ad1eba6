import { create } from '@bufbuild/protobuf';
import { streamCachedRequest } from '#/data/cachedRequest';
import { peltraClient } from '#/data/clients';
import { awaitWithRetryPolicy } from '#/data/retry';
import type { KeyValueBox } from '#/data/stores/keyValueCache';
import {
  newEmptyViewState,
  newSuccessViewState,
  type ViewState,
  wrapAsViewState,
} from '#/data/viewState';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  ListClubMessageSummaryRequestSchema,
  type ListClubMessageSummaryResponse,
  ListClubMessageSummaryResponseSchema,
} from '#/proto/gen/peltra/club_pb';

const cacheKey = 'clubs_messages';

/**
 * What waits for the person in each club they work for: first as last seen, then fresh. Several tries
 * may take a while, so `onFailedTry` hears of each that fails.
 */
export function streamClubMessageSummaries(
  cache: KeyValueBox,
  sessionEnd: AbortSignal,
  onFailedTry: (error: unknown) => void,
): AsyncIterable<ViewState<ListClubMessageSummaryResponse>> {
  const client = peltraClient();
  const ask = () =>
    client
      .callListClubMessageSummary(create(ListClubMessageSummaryRequestSchema))
      .catch((error) => {
        onFailedTry(error);
        throw error;
      });
  return streamCachedRequest({
    policy: 'cacheNetworkStream',
    fetcher: () =>
      wrapAsViewState(
        awaitWithRetryPolicy(ask, { strategy: 'timeOut', intervalMs: 2000 }, sessionEnd),
      ),
    reader: async () => {
      const text = await cache.readKeyValueString(cacheKey);
      const summary = text && messageFromProtoJson(ListClubMessageSummaryResponseSchema, text);
      return summary ? newSuccessViewState(summary) : newEmptyViewState();
    },
    writer: async ({ data }) => {
      if (!data) return;
      await cache.putKeyValue(
        cacheKey,
        messageToProtoJson(ListClubMessageSummaryResponseSchema, data),
      );
    },
  });
}
