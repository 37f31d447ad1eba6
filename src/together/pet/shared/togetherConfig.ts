import { create } from '@bufbuild/protobuf';
import { togetherClient } from '#/data/clients';
import { isExpiringDataExpired, newExpiringData } from '#/data/expiringValue';
import { awaitWithRetryPolicy } from '#/data/retry';
import { getPetConfig } from '#/data/stores/configDatabase';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import { type Config, ConfigSchema } from '#/proto/gen/pet_pb';
import { type GetConfigResponse, GetConfigResponseSchema } from '#/proto/gen/together_pb';
import { builtInConfig } from './builtInConfig';

const lifetimeMs = 3_600_000;

type Refresh = Promise<GetConfigResponse | undefined>;
let refreshed = newExpiringData<Refresh | undefined>(undefined, 0);
let parsed: { json: string; config: GetConfigResponse | undefined } | undefined;

/**
 * Config of pets and workouts. Never throws. Waits for the backend only if the phone has no stored copy yet. All
 * callers get the same object, so don't change it.
 */
export async function loadTogetherConfig(): Promise<GetConfigResponse> {
  const refresh = refreshTogetherConfig();
  return (
    readStoredTogetherConfig() ?? (await refresh) ?? create(GetConfigResponseSchema, builtInConfig)
  );
}

export async function loadPetConfig(): Promise<Config> {
  return (await loadTogetherConfig()).petConfig ?? create(ConfigSchema);
}

function readStoredTogetherConfig(): GetConfigResponse | undefined {
  const { togetherConfigJson: json } = getPetConfig();
  if (parsed?.json !== json) {
    parsed = { json, config: messageFromProtoJson(GetConfigResponseSchema, json) };
  }
  return parsed.config;
}

/**
 * Requests the configuration at most once an hour, for all callers together. After a failure, the next call tries
 * again.
 */
function refreshTogetherConfig(): Refresh {
  if (refreshed.data && !isExpiringDataExpired(refreshed)) return refreshed.data;
  const refresh = fetchTogetherConfig().catch((error) => {
    console.debug('together configuration not refreshed:', error);
    if (refreshed.data === refresh) refreshed = newExpiringData(undefined, 0);
    return undefined;
  });
  refreshed = newExpiringData(refresh, lifetimeMs);
  return refresh;
}

async function fetchTogetherConfig(): Promise<GetConfigResponse> {
  const record = getPetConfig();
  const config = await awaitWithRetryPolicy(() => togetherClient().callGetConfig({}), {
    strategy: 'numberOfRetries',
    intervalMs: 200,
  });
  record.togetherConfigJson = messageToProtoJson(GetConfigResponseSchema, config);
  void record.save();
  return config;
}
