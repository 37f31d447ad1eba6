import { type DescMessage, fromBinary, type Message, type MessageShape } from '@bufbuild/protobuf';
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import type { Date as CalendarDate, Decimal, LatLng } from './gen/types_pb';

/**
 * Reads a message from outside. A place that is nowhere and a time or day that no calendar has are left
 * out: for pages they count as not told, since one of them would break a map or a date for everybody. An
 * amount that is none is "--", as pages show it.
 */
export function decodeMessage<Schema extends DescMessage>(
  schema: Schema,
  bytes: Uint8Array,
): MessageShape<Schema> {
  const message = fromBinary(schema, bytes);
  mendMessage(message);
  return message;
}

/** Whether the coordinates tell where something is. Zeros stand for nothing. */
export const isPlace = <Place extends Pick<LatLng, 'latitude' | 'longitude'>>(
  place: Place | undefined,
): place is Place =>
  place !== undefined &&
  (place.latitude !== 0 || place.longitude !== 0) &&
  Math.abs(place.latitude) <= 90 &&
  Number.isFinite(place.longitude);

/** From the year 1 to the year 9999. */
const possibleSeconds = { min: -62_135_596_800n, max: 253_402_300_799n };

const isTime = ({ seconds }: Timestamp) =>
  seconds >= possibleSeconds.min && seconds <= possibleSeconds.max;

/** Zeros stand for what isn't known of the day. */
const isDay = ({ year, month, day }: CalendarDate) =>
  Math.min(year, month, day) >= 0 && year <= 9999 && month <= 12 && day <= 31;

const isNumeric = ({ value }: Decimal) => Number.isFinite(Number(value));

/** False for a part to leave out. */
function mendPart(part: Message): boolean {
  switch (part.$typeName) {
    case 'ov.types.LatLng':
      return isPlace(part as LatLng);
    case 'google.protobuf.Timestamp':
      return isTime(part as Timestamp);
    case 'ov.types.Date':
      return isDay(part as CalendarDate);
    case 'ov.types.Decimal':
      // Without it the price would be 0.
      if (!isNumeric(part as Decimal)) (part as Decimal).value = '--';
      return true;
    default:
      return true;
  }
}

export const mendMessage = (message: Message): void => filterParts(message, mendPart);

/**
 * Removes the parts of a message that `isKept` refuses. Each must be the only value of its field. A
 * recorded workout has 100,000 parts, and `for in` is several times faster here than other loops.
 */
export function filterParts(message: object, isKept: (part: Message) => boolean): void {
  for (const name in message) {
    const part: unknown = message[name as keyof typeof message];
    if (typeof part !== 'object' || part === null || ArrayBuffer.isView(part)) continue;
    if ('$typeName' in part && !isKept(part as Message)) {
      delete message[name as keyof typeof message];
    } else filterParts(part, isKept);
  }
}
