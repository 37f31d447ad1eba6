/*
 * Supplies the holiday list and turns it into a mark for a single date. A load tries the stored
 * list first and asks the backend only when there is none, then stores the reply for the next
 * load.
 */
import { peltraClient } from '#/data/clients';
import { newExpiringData } from '#/data/expiringValue';
import { putExpiringEntry, readExpiringEntry } from '#/data/stores/expiringEntry';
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

/** Whether the date is a public holiday, or a weekend day with work. */
export function markHoliday(
  date: Date,
  holidays: readonly ChinaHolidaysConfig_Holiday[],
): HolidayMark | undefined {
  // The month in the list counts from 1, getMonth from 0. An entry without a date matches nothing.
  const holiday = holidays.find(
    ({ date: day }) =>
      day?.year === date.getFullYear() &&
      day.month === date.getMonth() + 1 &&
      day.day === date.getDate(),
  );
  if (!holiday) return undefined;
  if (holiday.isOffDay) return '休';
  // getDay is 0 on Sunday and 6 on Saturday, and both leave no remainder. A working Monday gives 1
  // and gets no mark.
  return date.getDay() % 6 === 0 ? '班' : undefined;
}

/** Cached for a week. Returns an empty list when the call fails. */
export async function loadHolidays(): Promise<ChinaHolidaysConfig_Holiday[]> {
  const cached = await readHolidays();
  // A stored list without entries counts as well, since the message itself is checked.
  if (cached) return cached.holidays;
  try {
    const request = { configType: ConfigType.CHINA_HOLIDAYS };
    const { choice } = await peltraClient().callGetConfig(request);
    // Another kind of reply isn't stored, so the next load asks again.
    if (choice.case !== 'chinaHolidays') return [];
    // Not awaited, so the caller gets the list without waiting for the write.
    void storeHolidays(choice.value);
    return choice.value.holidays;
  } catch (error) {
    console.debug('no holidays:', error);
    return [];
  }
}

async function readHolidays(): Promise<ChinaHolidaysConfig | undefined> {
  const entry = await readExpiringEntry(appKeyValueCache, cacheKey);
  return entry && messageFromProtoJson(ChinaHolidaysConfigSchema, JSON.stringify(entry.data));
}

async function storeHolidays(holidays: ChinaHolidaysConfig): Promise<void> {
  const data = JSON.parse(messageToProtoJson(ChinaHolidaysConfigSchema, holidays));
  const entry = newExpiringData(data, lifetimeMs);
  // A failed write is only logged; the list has already gone to the caller.
  await putExpiringEntry(appKeyValueCache, cacheKey, entry).catch(console.debug);
}
