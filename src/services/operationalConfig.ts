import { timestampMs } from '@bufbuild/protobuf/wkt';
import { peltraClient } from '#/data/clients';
import { getOperationalConfigRecord } from '#/data/stores/configDatabase';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  ConfigType,
  DisplayPlatform,
  type OperationalConfig,
  type OperationalConfig_BannerItem,
  OperationalConfigSchema,
} from '#/proto/gen/peltra/config_pb';

/**
 * The configuration of cities, tags and banners, cached on the phone. Undefined until the backend has answered once.
 */
let parsed: { json: string | undefined; config: OperationalConfig | undefined } | undefined;
let runningLoad: Promise<void> | undefined;
let isRefreshed = false;

/** Reads the cache synchronously. All callers share the object. */
export function cachedOperationalConfig(): OperationalConfig | undefined {
  const { configJson: json } = getOperationalConfigRecord();
  if (!parsed || parsed.json !== json) {
    parsed = { json, config: messageFromProtoJson(OperationalConfigSchema, json ?? '') };
  }
  return parsed.config;
}

/** Waits for the backend only when the cache is empty. Undefined when that fails. */
export async function ensureOperationalConfig(): Promise<OperationalConfig | undefined> {
  if (!cachedOperationalConfig()) await loadOperationalConfig();
  return cachedOperationalConfig();
}

/** Yields the cached configuration, then the backend's if it differs. Calls the backend once in a run of the app. */
export async function* watchOperationalConfig(): AsyncGenerator<OperationalConfig, void> {
  const stored = cachedOperationalConfig();
  if (stored) yield stored;
  if (!stored || !isRefreshed) await loadOperationalConfig();
  const fresh = cachedOperationalConfig();
  if (fresh && fresh !== stored) yield fresh;
}

/** Never rejects: after a failure the cache stays as it is. */
export function loadOperationalConfig(): Promise<void> {
  runningLoad ??= fetchOperationalConfig()
    .catch((error) => console.debug('operational configuration not refreshed:', error))
    .finally(() => {
      isRefreshed = true;
      runningLoad = undefined;
    });
  return runningLoad;
}

async function fetchOperationalConfig(): Promise<void> {
  const record = getOperationalConfigRecord();
  const request = { configType: ConfigType.OPERATIONAL };
  const { choice } = await peltraClient().callGetConfig(request);
  if (choice.case !== 'operation') throw new TypeError('an answer without the configuration');
  record.configJson = messageToProtoJson(OperationalConfigSchema, choice.value);
  await record.save();
}

/** The banners for the time `now`, in milliseconds. */
export function selectBanners(
  { bannerItems }: OperationalConfig,
  now: number,
): OperationalConfig_BannerItem[] {
  return bannerItems.filter(({ displayPlatform, beginTime, endTime }) => {
    const isForApp =
      displayPlatform === DisplayPlatform.APP || displayPlatform === DisplayPlatform.ALL;
    const begin = beginTime ? timestampMs(beginTime) : 0;
    const end = endTime ? timestampMs(endTime) : 0;
    return isForApp && begin < now && now < end;
  });
}
