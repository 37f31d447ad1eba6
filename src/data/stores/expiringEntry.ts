/*
 * Keeps values that expire as JSON text in a box, and gives them back only while they are valid.
 */
import {
  type ExpiringValue,
  expiringValueToJson,
  isExpiringDataExpired,
  parseCacheEntry,
} from '../expiringValue';
import type { KeyValueBox } from './keyValueCache';

export function putExpiringEntry(
  box: KeyValueBox,
  key: string,
  value: ExpiringValue,
): Promise<void> {
  return box.putKeyValue(key, JSON.stringify(expiringValueToJson(value)));
}

/** Undefined when the value is absent, expired or damaged. */
export async function readExpiringEntry(
  box: KeyValueBox,
  key: string,
): Promise<ExpiringValue | undefined> {
  // Covers the read from the box as well as the parsing, so a failure of either looks like an
  // absent value.
  try {
    const text = await box.readKeyValueString(key);
    const value = text ? parseCacheEntry(JSON.parse(text)) : undefined;
    // An expired entry isn't deleted here, only withheld.
    return value && !isExpiringDataExpired(value) ? value : undefined;
  } catch (error) {
    console.debug('stored value not readable:', key, error);
    return undefined;
  }
}
