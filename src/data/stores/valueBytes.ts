/** The types that the stores can hold. A number without a fraction is stored as an integer. */
export type StoredValue =
  | null
  | boolean
  | number
  | string
  | Date
  | Uint8Array
  | StoredValue[]
  | { [key: string]: StoredValue };

/** The type byte before each value. */
const Tag = {
  null: 0,
  integer: 1,
  real: 2,
  boolean: 3,
  text: 4,
  bytes: 5,
  integers: 6,
  reals: 7,
  booleans: 8,
  texts: 9,
  list: 10,
  map: 11,
  dateTime: 18,
} as const;

/**
 * Appends to one array in call order and never goes back, so a tag or count has to be written
 * before what it describes. ValueReader must take the same pieces in the same order.
 */
export class ValueWriter {
  private readonly bytes: number[] = [];

  /**
   * Returns a copy: later writes don't change it. The conversion keeps the low eight bits of a
   * number, so a byte given as 256 would come out as 0.
   */
  toBytes(): Uint8Array<ArrayBuffer> {
    return new Uint8Array(this.bytes);
  }

  writeByte(byte: number): void {
    this.bytes.push(byte);
  }

  /**
   * The order of the tests matters. `typeof null` is 'object', and dates, byte arrays and lists
   * are objects too, so they must be caught before the last branch, which stores whatever is left
   * as a map.
   */
  writeValue(value: StoredValue): void {
    if (value === null) this.writeByte(Tag.null);
    else if (typeof value === 'string') this.writeTagged(Tag.text, () => this.writeText(value));
    else if (typeof value === 'boolean') this.writeTagged(Tag.boolean, () => this.writeFlag(value));
    else if (typeof value === 'number') {
      // 3 gets the tag 1 and 3.5 the tag 2, both followed by eight bytes. NaN and the infinities
      // aren't integers, so they are stored as reals.
      this.writeTagged(Number.isInteger(value) ? Tag.integer : Tag.real, () =>
        this.writeNumber(value),
      );
    } else if (value instanceof Date) {
      this.writeTagged(Tag.dateTime, () => {
        this.writeNumber(value.getTime());
        // The reader takes this byte off again after the time, so both sides must keep it.
        this.writeFlag(false);
      });
    } else if (value instanceof Uint8Array) {
      this.writeTagged(Tag.bytes, () => this.writeBytes(value));
    } else if (Array.isArray(value)) this.writeList(value);
    else {
      this.writeByte(Tag.map);
      // Counts pairs, not values. The map { a: 1 } becomes 11, then 1 0 0 0, then the tagged text
      // 'a' and the tagged number 1: 20 bytes in all.
      this.writeCount(Object.keys(value).length);
      for (const [key, member] of Object.entries(value)) {
        this.writeValue(key);
        this.writeValue(member);
      }
    }
  }

  private writeTagged(tag: number, writePayload: () => void): void {
    this.writeByte(tag);
    writePayload();
  }

  /** Elements of the same type share one tag. An empty list is stored as a list of texts. */
  private writeList(list: StoredValue[]): void {
    const write = <T extends StoredValue>(
      tag: number,
      items: T[],
      writeItem: (item: T) => void,
    ) => {
      this.writeByte(tag);
      this.writeCount(items.length);
      for (const item of items) writeItem(item);
    };
    if (list.every((item) => typeof item === 'string')) {
      write(Tag.texts, list, (text) => this.writeText(text));
    } else if (list.every((item) => typeof item === 'boolean')) {
      write(Tag.booleans, list, (flag) => this.writeFlag(flag));
    } else if (list.every((item) => typeof item === 'number')) {
      // One fraction turns the whole list into reals: [1, 2] gets the tag 6, [1, 2.5] the tag 7.
      const tag = list.every(Number.isInteger) ? Tag.integers : Tag.reals;
      write(tag, list, (number) => this.writeNumber(number));
    } else {
      // Mixed lists, and lists with nulls, dates, maps or inner lists, end up here. The items
      // carry their own tags, as they can't share one.
      write(Tag.list, list, (item) => this.writeValue(item));
    }
  }

  /**
   * The count in front is in UTF-8 bytes, not characters: 'é' is written as 2 0 0 0 195 169.
   */
  writeText(text: string): void {
    this.writeBytes(new TextEncoder().encode(text));
  }

  private writeBytes(bytes: Uint8Array): void {
    this.writeCount(bytes.length);
    // Pushed one by one, because spreading a large array into a single call can exceed the
    // engine's limit on arguments.
    for (const byte of bytes) this.bytes.push(byte);
  }

  writeFlag(flag: boolean): void {
    this.writeByte(flag ? 1 : 0);
  }

  private writeCount(count: number): void {
    const view = new DataView(new ArrayBuffer(4));
    // Little-endian, as in `readCount`: 258 becomes 2 1 0 0.
    view.setUint32(0, count, true);
    this.bytes.push(...new Uint8Array(view.buffer));
  }

  /** Integers are stored as doubles, too. */
  writeNumber(value: number): void {
    const view = new DataView(new ArrayBuffer(8));
    view.setFloat64(0, value, true);
    this.bytes.push(...new Uint8Array(view.buffer));
  }
}

/**
 * Reads move a shared offset forward through `take`, so each call continues where the last one
 * stopped.
 */
export class ValueReader {
  private offset = 0;
  private readonly view: DataView;

  constructor(private readonly bytes: Uint8Array) {
    // The bytes may be a section of a larger buffer. Without the offset and length, the view would
    // start at the beginning of that buffer.
    this.view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  }

  readByte(): number {
    return this.view.getUint8(this.take(1));
  }

  readValue(): StoredValue {
    const tag = this.readByte();
    switch (tag) {
      case Tag.null:
        return null;
      case Tag.integer:
        return Math.trunc(this.readNumber());
      case Tag.real:
        return this.readNumber();
      case Tag.boolean:
        return this.readByte() !== 0;
      case Tag.text:
        return this.readText();
      case Tag.bytes:
        return this.readBytes();
      case Tag.integers:
        return this.readList(() => Math.trunc(this.readNumber()));
      case Tag.reals:
        return this.readList(() => this.readNumber());
      case Tag.booleans:
        return this.readList(() => this.readByte() !== 0);
      case Tag.texts:
        return this.readList(() => this.readText());
      case Tag.list:
        return this.readList(() => this.readValue());
      case Tag.map:
        // The key is read before its value, in the order of writing. If a key occurs twice, the
        // last value wins.
        return Object.fromEntries(
          this.readList(() => [String(this.readValue()), this.readValue()] as const),
        );
      case Tag.dateTime: {
        const time = new Date(this.readNumber());
        // Skips the flag after the time. Otherwise its 0 would be read as the tag of the next
        // value, which is null.
        this.readByte();
        return time;
      }
      default:
        // The length of an unknown value can't be told, so there is no way to skip it and go on.
        throw new RangeError(`unknown kind of value: ${tag}`);
    }
  }

  private readList<T>(readItem: () => T): T[] {
    // The count is read first, then the items in order. Items take at least one byte each, so a
    // count that is too high ends in the RangeError of `take`.
    return Array.from({ length: this.readCount() }, readItem);
  }

  readText(): string {
    return new TextDecoder().decode(this.readBytes());
  }

  private readBytes(): Uint8Array {
    const length = this.readCount();
    // Checks the length before the slice, which would otherwise just return fewer bytes when the
    // input is cut short.
    const start = this.take(length);
    return this.bytes.slice(start, start + length);
  }

  private readCount(): number {
    return this.view.getUint32(this.take(4), true);
  }

  readNumber(): number {
    return this.view.getFloat64(this.take(8), true);
  }

  /**
   * Claims the next bytes and returns where they start. With 12 bytes and an offset of 4, taking 8
   * returns 4 and moves the offset to 12; taking 9 throws and leaves the offset alone.
   */
  private take(length: number): number {
    const start = this.offset;
    if (start + length > this.bytes.length) throw new RangeError('Not enough bytes available.');
    this.offset += length;
    return start;
  }
}

export function encodeValue(value: StoredValue): Uint8Array<ArrayBuffer> {
  const writer = new ValueWriter();
  writer.writeValue(value);
  return writer.toBytes();
}

/**
 * Reads one value from the start. Bytes after it are ignored.
 */
export function decodeValue(bytes: Uint8Array): StoredValue {
  return new ValueReader(bytes).readValue();
}
