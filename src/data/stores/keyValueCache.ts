import { deleteBox, deleteEntry, readEntry, writeEntry } from '#/platform/storage/entryStore';
import { decodeValue, encodeValue, type StoredValue } from './valueBytes';

interface Box {
  name: string;
  isOpen: boolean;
}

/** One person's or environment's values, whoever logs in later. */
export type KeyValueBox = Omit<
  KeyValueCache,
  'openKeyValueBox' | 'closeKeyValueBox' | 'deleteKeyValueBox'
>;

/** Small persistent values: flags, last choices, cached answers. Every read asks the store anew. */
export class KeyValueCache {
  constructor(private current?: Box) {}

  async openKeyValueBox(name: string): Promise<void> {
    // The case of a name doesn't tell boxes apart.
    this.current = { name: name.toLowerCase(), isOpen: true };
  }

  /** The entries stay for the next opening. */
  async closeKeyValueBox(): Promise<void> {
    if (this.current) this.current.isOpen = false;
  }

  /** Closes the box for good: nothing of it stays. */
  async deleteKeyValueBox(): Promise<void> {
    const { name } = this.takeOpenBox();
    await this.closeKeyValueBox();
    await deleteBox(name);
  }

  /**
   * The box that is open now, for good. Work that outlasts a logout takes it first and writes there:
   * what comes late is dropped and never lands in the box of the next person. A late read finds nothing.
   */
  get box(): KeyValueBox {
    return new BoundKeyValueCache(this.takeOpenBox());
  }

  async putKeyValue(key: string, value: StoredValue | undefined): Promise<void> {
    const { name } = this.takeOpenBox();
    await writeEntry(name, key, encodeValue(value ?? ''));
  }

  async getKeyValue(key: string): Promise<StoredValue | undefined> {
    const { name } = this.takeOpenBox();
    const bytes = await readEntry(name, key);
    return bytes && decodeValue(bytes);
  }

  async readKeyValueString(key: string): Promise<string> {
    const value = await this.getKeyValue(key);
    return typeof value === 'string' ? value : '';
  }

  async readKeyValueBool(key: string): Promise<boolean | undefined> {
    const value = await this.getKeyValue(key);
    return typeof value === 'boolean' ? value : undefined;
  }

  async readKeyValueStringList(key: string): Promise<string[] | undefined> {
    const value = await this.getKeyValue(key);
    return Array.isArray(value) ? value.map(String) : undefined;
  }

  /** False when the box is closed: then nothing is removed. */
  async removeKeyValue(key: string): Promise<boolean> {
    if (!this.current?.isOpen) return false;
    await deleteEntry(this.current.name, key);
    return true;
  }

  protected get isOpen(): boolean {
    return this.current?.isOpen === true;
  }

  private takeOpenBox(): Box {
    if (!this.current?.isOpen) throw new Error('Box has already been closed.');
    return this.current;
  }
}

class BoundKeyValueCache extends KeyValueCache {
  override async getKeyValue(key: string): Promise<StoredValue | undefined> {
    return this.isOpen ? super.getKeyValue(key) : undefined;
  }

  override async putKeyValue(key: string, value: StoredValue | undefined): Promise<void> {
    if (this.isOpen) await super.putKeyValue(key, value);
    else console.debug('late write dropped:', key);
  }
}

/** One box for each environment, open from start-up on. */
export const appKeyValueCache = new KeyValueCache();
/** One box for each person, open while they are logged in. */
export const userKeyValueCache = new KeyValueCache();
