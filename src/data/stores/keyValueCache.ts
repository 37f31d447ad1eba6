import { deleteBox, deleteEntry, readEntry, writeEntry } from '#/platform/storage/entryStore';
import { decodeValue, encodeValue, type StoredValue } from './valueBytes';

interface Box {
  name: string;
  isOpen: boolean;
}

/** The values of one user or environment. */
export type KeyValueBox = Omit<
  KeyValueCache,
  'openKeyValueBox' | 'closeKeyValueBox' | 'deleteKeyValueBox'
>;

/** Small persistent values: flags, last choices, cached answers. Each read goes to the store, not to memory. */
export class KeyValueCache {
  constructor(private current?: Box) {}

  async openKeyValueBox(name: string): Promise<void> {
    // The names of boxes are case-insensitive.
    this.current = { name: name.toLowerCase(), isOpen: true };
  }

  /** Keeps the entries. */
  async closeKeyValueBox(): Promise<void> {
    if (this.current) this.current.isOpen = false;
  }

  /** Closes the box and deletes its entries. */
  async deleteKeyValueBox(): Promise<void> {
    const { name } = this.takeOpenBox();
    await this.closeKeyValueBox();
    await deleteBox(name);
  }

  /**
   * A handle on the box that is open now. Take it before an asynchronous task that may outlast a log-out: after the box
   * is closed, writes are dropped and reads return undefined, so they never touch the box of the next user.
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

  /** Does nothing and returns false when the box is closed. */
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

/** One box for each environment, open from the start. */
export const appKeyValueCache = new KeyValueCache();
/** One box for each user, open while they are logged in. */
export const userKeyValueCache = new KeyValueCache();
