import { peltraClient } from '#/data/clients';
import {
  expiringValueToJson,
  isExpiringDataExpired,
  newExpiringData,
  parseCacheEntry,
} from '#/data/expiringValue';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  type ChinaHolidaysConfig,
  type ChinaHolidaysConfig_Holiday,
  ChinaHolidaysConfigSchema,
  ConfigType,
} from '#/proto/gen/peltra/config_pb';

const cacheKey = 'holidays';
const lifetimeMs = 7 * 24 * 3600 * 1000;

export type HolidayMark = '休' | '班';

/** Whether people rest on the day although they usually work, or the other way round. */
export function markHoliday(
  date: Date,
  holidays: readonly ChinaHolidaysConfig_Holiday[],
): HolidayMark | undefined {
  const holiday = holidays.find(
    ({ date: day }) =>
      day?.year === date.getFullYear() &&
      day.month === date.getMonth() + 1 &&
      day.day === date.getDate(),
  );
  if (!holiday) return undefined;
  if (holiday.isOffDay) return '休';
  return date.getDay() % 6 === 0 ? '班' : undefined;
}

/** Asks the backend once a week. Without an answer there are none. */
export async function loadHolidays(): Promise<ChinaHolidaysConfig_Holiday[]> {
  const cached = await readHolidays();
  if (cached) return cached.holidays;
  try {
    const request = { configType: ConfigType.CHINA_HOLIDAYS };
    const { choice } = await peltraClient().callGetConfig(request);
    if (choice.case !== 'chinaHolidays') return [];
    void storeHolidays(choice.value);
    return choice.value.holidays;
  } catch (error) {
    console.debug('no holidays:', error);
    return [];
  }
}

async function readHolidays(): Promise<ChinaHolidaysConfig | undefined> {
  try {
    const text = await appKeyValueCache.readKeyValueString(cacheKey);
    if (!text) return undefined;
    const entry = parseCacheEntry(JSON.parse(text));
    if (isExpiringDataExpired(entry)) return undefined;
    return messageFromProtoJson(ChinaHolidaysConfigSchema, JSON.stringify(entry.data));
  } catch (error) {
    console.debug('stored holidays are unreadable:', error);
    return undefined;
  }
}

async function storeHolidays(holidays: ChinaHolidaysConfig): Promise<void> {
  const data = JSON.parse(messageToProtoJson(ChinaHolidaysConfigSchema, holidays));
  const entry = expiringValueToJson(newExpiringData(data, lifetimeMs));
  await appKeyValueCache.putKeyValue(cacheKey, JSON.stringify(entry)).catch(console.debug);
}
