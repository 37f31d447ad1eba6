import {
  expiringValueToJson,
  isExpiringDataExpired,
  newExpiringData,
  parseCacheEntry,
} from '#/data/expiringValue';
import { appKeyValueCache } from '#/data/stores/keyValueCache';

/** What a code that was sent for the log-in belongs to. */
export interface SentCode {
  cellphone: string;
  challengeToken: string;
  sentAt: Date;
}

const key = 'login_code';
const lifetimeMs = 5 * 60_000;

/** Phones drop the page while the person reads the message: the code must still be good after that. */
export async function keepSentCode({ sentAt, ...data }: SentCode): Promise<void> {
  const value = newExpiringData(data, lifetimeMs, sentAt);
  await appKeyValueCache.putKeyValue(key, JSON.stringify(expiringValueToJson(value)));
}

export async function forgetSentCode(): Promise<void> {
  await appKeyValueCache.removeKeyValue(key);
}

/** None when the backend no longer takes it. */
export async function readSentCode(): Promise<SentCode | undefined> {
  const text = await appKeyValueCache.readKeyValueString(key);
  if (!text) return undefined;
  try {
    const value = parseCacheEntry(JSON.parse(text));
    if (isExpiringDataExpired(value)) return undefined;
    return { ...(value.data as Omit<SentCode, 'sentAt'>), sentAt: value.bornTime };
  } catch (error) {
    console.debug('sent code not readable:', error);
    return undefined;
  }
}
