import { deleteEntry, readEntry, writeEntry } from '#/platform/storage/entryStore';
import { decodeValue, encodeValue, type StoredValue } from './valueBytes';

interface Box {
  name: string;
  isOpen: boolean;
}

/** Small persistent values: flags, last choices, cached answers. Every read asks the store anew. */
export class KeyValueCache {
  constructor(private box?: Box) {}

  async openKeyValueBox(name: string): Promise<void> {
    // The case of a name doesn't tell boxes apart.
    this.box = { name: name.toLowerCase(), isOpen: true };
  }

  /** The entries stay for the next opening. */
  async closeKeyValueBox(): Promise<void> {
    if (this.box) this.box.isOpen = false;
  }

  /**
   * The cache as it is open now. Work that outlasts a logout writes through it: what comes late is
   * dropped and never lands in the box of the next person.
   */
  bind(): KeyValueCache {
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
    if (!this.box?.isOpen) return false;
    await deleteEntry(this.box.name, key);
    return true;
  }

  protected get isOpen(): boolean {
    return this.box?.isOpen === true;
  }

  private takeOpenBox(): Box {
    if (!this.box?.isOpen) throw new Error('Box has already been closed.');
    return this.box;
  }
}

class BoundKeyValueCache extends KeyValueCache {
  override async putKeyValue(key: string, value: StoredValue | undefined): Promise<void> {
    if (this.isOpen) await super.putKeyValue(key, value);
    else console.debug('late write dropped:', key);
  }
}

/** One box for each environment, open from start-up on. */
export const appKeyValueCache = new KeyValueCache();
/** One box for each person, open while they are logged in. */
export const userKeyValueCache = new KeyValueCache();
