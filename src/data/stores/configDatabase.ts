import { deleteEntryIf, readBox, writeEntry } from '#/platform/storage/entryStore';
import { type StoredValue, ValueReader, ValueWriter } from './valueBytes';

const boxName = 'ConfigDB';
/** Lower tags belong to the plain values. */
const firstRecordTag = 32;

type Fields = Record<string, string | number | boolean | undefined>;

interface RecordKind<F extends Fields> {
  typeId: number;
  key: string;
  /** In the order in which the fields are stored. An absent field reads as its default. */
  defaults: F;
}

/** A record of the configuration database: set its fields, then call `save`. */
export type ConfigRecord<F extends Fields> = F & {
  save(): Promise<void>;
  /** Sets every field back to its default and saves. */
  reset(): Promise<void>;
  /**
   * Like `reset`, but deletes the stored record only if `isMeant` accepts it: another tab may have saved a newer one.
   */
  resetIf(isMeant: (stored: F) => boolean): Promise<boolean>;
};

let stored = new Map<string, Uint8Array>();
const records = new Map<string, ConfigRecord<Fields>>();

/** Reads everything into memory, so that the records can be read synchronously. */
export async function openConfigDatabase(): Promise<void> {
  stored = await readBox(boxName);
  records.clear();
}

export function encodeRecord<F extends Fields>(
  { typeId, defaults }: RecordKind<F>,
  fields: F,
): Uint8Array<ArrayBuffer> {
  const names = Object.keys(defaults);
  const writer = new ValueWriter();
  writer.writeByte(firstRecordTag + typeId);
  writer.writeByte(names.length);
  for (const [index, name] of names.entries()) {
    writer.writeByte(index);
    writer.writeValue(fields[name] ?? null);
  }
  return writer.toBytes();
}

/** Ignores fields that a newer version has added. */
export function decodeRecord<F extends Fields>(
  { typeId, defaults }: RecordKind<F>,
  bytes: Uint8Array,
): F {
  const reader = new ValueReader(bytes);
  if (reader.readByte() !== firstRecordTag + typeId)
    throw new TypeError('a record of another kind');
  const values = new Map<number, StoredValue>();
  for (let count = reader.readByte(); count > 0; count -= 1) {
    const index = reader.readByte();
    values.set(index, reader.readValue());
  }
  const fields = Object.entries(defaults).map(([name, fallback], index) => {
    const value = values.get(index) ?? fallback;
    if (fallback !== undefined && typeof value !== typeof fallback) {
      throw new TypeError(`${name} is of another kind`);
    }
    return [name, value];
  });
  return Object.fromEntries(fields) as F;
}

function takeRecord<F extends Fields>(kind: RecordKind<F>, key: string): ConfigRecord<F> {
  const known = records.get(key);
  if (known) return known as ConfigRecord<F>;

  const record: ConfigRecord<F> = {
    ...readFields(kind, stored.get(key)),
    save: () => writeEntry(boxName, key, encodeRecord(kind, record)),
    reset: () => Object.assign(record, kind.defaults).save(),
    resetIf: (isMeant) => {
      Object.assign(record, kind.defaults);
      return deleteEntryIf(boxName, key, (bytes) => isMeant(readFields(kind, bytes)));
    },
  };
  records.set(key, record as unknown as ConfigRecord<Fields>);
  return record;
}

/** A damaged record counts as absent. */
function readFields<F extends Fields>(kind: RecordKind<F>, bytes: Uint8Array | undefined): F {
  try {
    return bytes ? decodeRecord(kind, bytes) : kind.defaults;
  } catch (error) {
    console.debug('stored record not readable:', kind.key, error);
    return kind.defaults;
  }
}

export const envConfigKind = {
  typeId: 1,
  key: 'CONFIG_ENV',
  defaults: { envName: 'release' },
};

/** "debug" selects the test hosts; a change takes effect at the next start. */
export function getEnvConfig() {
  return takeRecord(envConfigKind, envConfigKind.key);
}

/** Every other record exists once for each environment. */
function defineRecord<F extends Fields>(kind: RecordKind<F>): () => ConfigRecord<F> {
  return () => takeRecord(kind, `${kind.key}_${getEnvConfig().envName}`);
}

/** The stored session. Empty while nobody is logged in. */
export const getAuthConfig = defineRecord({
  typeId: 2,
  key: 'CONFIG_AUTH',
  defaults: { token: '', loginResponseJson: '' },
});

export const getOperationalConfigRecord = defineRecord({
  typeId: 3,
  key: 'CONFIG_CONFIG',
  defaults: { configJson: undefined as string | undefined },
});

export const profileConfigKind = {
  typeId: 5,
  key: 'CONFIG_PROFILE',
  defaults: {
    baseJson: '',
    following: false,
    followingCount: 0,
    followerCount: 0,
    isMerchant: false,
    squadJson: '',
    professionInfoJson: '',
    maskedCellphone: '',
    imgListJson: '',
    praisedCount: 0,
    tagsJson: '',
  },
};

/** The cached profile of the signed-in user. */
export const getProfileConfig = defineRecord(profileConfigKind);

/** Fields are stored by index, so the unused first one must stay. */
export const getClubConfig = defineRecord({
  typeId: 6,
  key: 'CONFIG_CLUB',
  defaults: { spareText: '', clubInfoJson: '' },
});

export const getPetConfig = defineRecord({
  typeId: 7,
  key: 'CONFIG_PET',
  defaults: { togetherConfigJson: '' },
});
