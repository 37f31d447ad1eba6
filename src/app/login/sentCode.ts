import { newExpiringData } from '#/data/expiringValue';
import { putExpiringEntry, readExpiringEntry } from '#/data/stores/expiringEntry';
import type { KeyValueBox } from '#/data/stores/keyValueCache';

/** What a code that was sent belongs to. */
export interface SentCode {
  cellphone: string;
  challengeToken: string;
  sentAt: Date;
}

const lifetimeMs = 5 * 60_000;

/** Phones drop the page while the person reads the message: the code must still be good after that. */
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

  /** None when the backend no longer takes it. */
  async read(): Promise<SentCode | undefined> {
    const value = await readExpiringEntry(this.box, this.key);
    return value && { ...(value.data as Omit<SentCode, 'sentAt'>), sentAt: value.bornTime };
  }
}
