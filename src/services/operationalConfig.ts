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
 * The cities, tags and banners that the operators of the platform have set up. The phone keeps what
 * it knew last; a device that has never reached the backend has none.
 */
let parsed: { json: string | undefined; config: OperationalConfig | undefined } | undefined;
let runningLoad: Promise<void> | undefined;
let isRefreshed = false;

/** What the phone knows, without waiting. All readers share the object. */
export function cachedOperationalConfig(): OperationalConfig | undefined {
  const { configJson: json } = getOperationalConfigRecord();
  if (!parsed || parsed.json !== json) {
    parsed = { json, config: messageFromProtoJson(OperationalConfigSchema, json ?? '') };
  }
  return parsed.config;
}

/** Waits for the backend only when the phone knows nothing yet; after a failure it still doesn't. */
export async function ensureOperationalConfig(): Promise<OperationalConfig | undefined> {
  if (!cachedOperationalConfig()) await loadOperationalConfig();
  return cachedOperationalConfig();
}

/** What the phone knows, then what the backend says now, if that differs. It is asked once in a run. */
export async function* watchOperationalConfig(): AsyncGenerator<OperationalConfig, void> {
  const stored = cachedOperationalConfig();
  if (stored) yield stored;
  if (!stored || !isRefreshed) await loadOperationalConfig();
  const fresh = cachedOperationalConfig();
  if (fresh && fresh !== stored) yield fresh;
}

/** Never fails: readers go on with what the phone knows. */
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

/** The banners that the app shows at the moment `now`, in milliseconds. */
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
