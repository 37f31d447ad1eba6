import { newExpiringData } from '#/data/expiringValue';
import { putExpiringEntry, readExpiringEntry } from '#/data/stores/expiringEntry';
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
  await putExpiringEntry(appKeyValueCache, key, newExpiringData(data, lifetimeMs, sentAt));
}

export async function forgetSentCode(): Promise<void> {
  await appKeyValueCache.removeKeyValue(key);
}

/** None when the backend no longer takes it. */
export async function readSentCode(): Promise<SentCode | undefined> {
  const value = await readExpiringEntry(appKeyValueCache, key);
  return value && { ...(value.data as Omit<SentCode, 'sentAt'>), sentAt: value.bornTime };
}
