import {
  type DescField,
  type DescMessage,
  type MessageShape,
  mergeFromBinary,
  ScalarType,
  type UnknownField,
} from '@bufbuild/protobuf';
import {
  isReflectList,
  isReflectMap,
  isReflectMessage,
  type ReflectMessage,
  reflect,
} from '@bufbuild/protobuf/reflect';
import { BinaryWriter, base64Decode, base64Encode } from '@bufbuild/protobuf/wire';

/**
 * The stored form of messages: JSON keyed by field number, so that a renamed field keeps its value. Contains every
 * field that was set, also one set to its default. Fields that are newer than the app are under `unknown` as they came
 * over the network, since drafts are sent to the backend later, maybe by a version of the app that knows them.
 */
export function messageToProtoJson<Schema extends DescMessage>(
  schema: Schema,
  message: MessageShape<Schema>,
): string {
  return JSON.stringify(toJson(reflect(schema, message)));
}

/** Undefined when the text can't be read: a damaged message counts as absent. */
export function messageFromProtoJson<Schema extends DescMessage>(
  schema: Schema,
  text: string,
): MessageShape<Schema> | undefined {
  try {
    const message = reflect(schema);
    readMessage(message, JSON.parse(text));
    return message.message as MessageShape<Schema>;
  } catch {
    return undefined;
  }
}

function toJson(value: unknown): unknown {
  if (isReflectMessage(value)) {
    const fields = value.fields.filter((field) => value.isSet(field));
    const unknown = value.getUnknown();
    return {
      ...Object.fromEntries(fields.map((field) => [field.number, toJson(value.get(field))])),
      unknown: unknown && encodeUnknown(unknown),
    };
  }
  if (isReflectList(value)) return Array.from(value, toJson);
  if (isReflectMap(value)) return Array.from(value, ([key, item]) => ({ 1: key, 2: toJson(item) }));
  if (value instanceof Uint8Array) return base64Encode(value);
  if (typeof value === 'bigint') return String(value);
  if (typeof value === 'number' && !Number.isFinite(value)) return String(value);
  return value;
}

function encodeUnknown(fields: readonly UnknownField[]): string {
  const writer = new BinaryWriter();
  for (const { no, wireType, data } of fields) writer.tag(no, wireType).raw(data);
  return base64Encode(writer.finish());
}

function readMessage(message: ReflectMessage, json: unknown): void {
  if (typeof json !== 'object' || json === null || Array.isArray(json)) throw unreadable(json);
  for (const [number, value] of Object.entries(json)) {
    const field = message.findNumber(Number(number));
    if (field) readField(message, field, value);
    else if (number === 'unknown') {
      mergeFromBinary(message.desc, message.message, base64Decode(value));
    }
  }
}

function readField(message: ReflectMessage, field: DescField, json: unknown): void {
  switch (field.fieldKind) {
    case 'list':
      for (const item of asArray(json)) {
        const value = readValue(field, field.listKind, item);
        if (value !== undefined) message.get(field).add(value);
      }
      break;
    case 'map':
      for (const entry of asArray(json)) {
        const { 1: key, 2: item } = entry as { 1: string; 2: unknown };
        const value = readValue(field, field.mapKind, item);
        if (value !== undefined) message.get(field).set(key, value);
      }
      break;
    default: {
      const value = readValue(field, field.fieldKind, json);
      if (value !== undefined) message.set(field, value);
    }
  }
}

/** Undefined for an unknown number of a closed enum. Throws for a value that is out of range. */
function readValue(field: DescField, kind: 'scalar' | 'enum' | 'message', json: unknown) {
  if (kind === 'message' && field.message) {
    const message = reflect(field.message);
    readMessage(message, json);
    return message;
  }
  if (kind === 'enum') {
    const number = readNumber(json);
    return field.enum?.open || field.enum?.value[number] ? number : undefined;
  }
  switch (field.scalar) {
    case ScalarType.STRING:
      return json as string;
    case ScalarType.BYTES:
      return base64Decode(json as string);
    case ScalarType.BOOL:
      return readBool(json);
    case ScalarType.INT64:
    case ScalarType.UINT64:
      return readLong(json);
    default:
      return readNumber(json);
  }
}

function readBool(json: unknown): boolean {
  if (json === true || json === 'true' || json === 1) return true;
  if (json === false || json === 'false' || json === 0) return false;
  throw unreadable(json);
}

function readNumber(json: unknown): number {
  if (typeof json === 'number') return json;
  if (json === 'NaN') return Number.NaN;
  const number = typeof json === 'string' && json.trim() ? Number(json) : Number.NaN;
  if (Number.isNaN(number)) throw unreadable(json);
  return number;
}

function readLong(json: unknown): bigint {
  if (typeof json === 'number' || (typeof json === 'string' && json.trim())) return BigInt(json);
  throw unreadable(json);
}

function asArray(json: unknown): unknown[] {
  if (!Array.isArray(json)) throw unreadable(json);
  return json;
}

function unreadable(json: unknown): Error {
  return new Error(`Unreadable stored value of type ${typeof json}`);
}
