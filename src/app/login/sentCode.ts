import { newExpiringData } from '#/data/expiringValue';
import { putExpiringEntry, readExpiringEntry } from '#/data/stores/expiringEntry';
import type { KeyValueBox } from '#/data/stores/keyValueCache';

/** The request to which a sent code belongs. */
export interface SentCode {
  cellphone: string;
  challengeToken: string;
  sentAt: Date;
}

const lifetimeMs = 5 * 60_000;

/** Stores the request of a sent code. Phones often close the page while the user reads the message with the code. */
export class SentCodeStore {
  constructor(
    private readonly box: KeyValueBox,
    private readonly key: string,
  ) {}

  async keep({ sentAt, ...data }: SentCode): Promise<void> {
    await putExpiringEntry(this.box, this.key, newExpiringData(data, lifetimeMs, sentAt));
  }

  async forget(): Promise<void> {
    await this.box.removeKeyValue(this.key);
  }

  /** Undefined if the code has expired. */
  async read(): Promise<SentCode | undefined> {
    const value = await readExpiringEntry(this.box, this.key);
    return value && { ...(value.data as Omit<SentCode, 'sentAt'>), sentAt: value.bornTime };
  }
}
