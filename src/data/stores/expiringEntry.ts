import {
  type ExpiringValue,
  expiringValueToJson,
  isExpiringDataExpired,
  parseCacheEntry,
} from '../expiringValue';
import type { KeyValueBox } from './keyValueCache';

/** Keeps a value of plain data until it goes stale. */
export function putExpiringEntry(
  box: KeyValueBox,
  key: string,
  value: ExpiringValue,
): Promise<void> {
  return box.putKeyValue(key, JSON.stringify(expiringValueToJson(value)));
}

/** None when it is stale or can't be read. */
export async function readExpiringEntry(
  box: KeyValueBox,
  key: string,
): Promise<ExpiringValue | undefined> {
  try {
    const text = await box.readKeyValueString(key);
    const value = text ? parseCacheEntry(JSON.parse(text)) : undefined;
    return value && !isExpiringDataExpired(value) ? value : undefined;
  } catch (error) {
    console.debug('stored value not readable:', key, error);
    return undefined;
  }
}
