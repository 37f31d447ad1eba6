import { type DescMessage, fromBinary, type Message, type MessageShape } from '@bufbuild/protobuf';
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import type { Date as CalendarDate, Decimal, LatLng } from './gen/types_pb';

/**
 * Decodes a message from the network. Removes places without valid coordinates and impossible dates, since one of them
 * would break a map or a list for everybody. An amount that isn't a number becomes "--", as pages show it.
 */
export function decodeMessage<Schema extends DescMessage>(
  schema: Schema,
  bytes: Uint8Array,
): MessageShape<Schema> {
  const message = fromBinary(schema, bytes);
  mendMessage(message);
  return message;
}

/** Whether the coordinates are valid. Zeros mean "not set". */
export const isPlace = <Place extends Pick<LatLng, 'latitude' | 'longitude'>>(
  place: Place | undefined,
): place is Place =>
  place !== undefined &&
  (place.latitude !== 0 || place.longitude !== 0) &&
  Math.abs(place.latitude) <= 90 &&
  Number.isFinite(place.longitude);

/** The end of the year 9999. */
const lastSecond = 253_402_300_799n;

/** Backends write "not set" as the year 1970 or the year 1. */
const isTime = ({ seconds }: Timestamp) => seconds > 0n && seconds <= lastSecond;

/** Zeros stand for unknown parts of the date. */
const isDay = ({ year, month, day }: CalendarDate) =>
  Math.min(year, month, day) >= 0 && year <= 9999 && month <= 12 && day <= 31;

const isNumeric = ({ value }: Decimal) => Number.isFinite(Number(value));

/** Returns false when the part must be removed. */
function mendPart(part: Message): boolean {
  switch (part.$typeName) {
    case 'ov.types.LatLng':
      return isPlace(part as LatLng);
    case 'google.protobuf.Timestamp':
      return isTime(part as Timestamp);
    case 'ov.types.Date':
      return isDay(part as CalendarDate);
    case 'ov.types.Decimal':
      // Otherwise the price would be shown as 0.
      if (!isNumeric(part as Decimal)) (part as Decimal).value = '--';
      return true;
    default:
      return true;
  }
}

export const mendMessage = (message: Message): void => filterParts(message, mendPart);

/**
 * Removes the parts of a message that `isKept` refuses. Each must be the only value of its field. `for in` is several
 * times faster here than other loops: a recorded workout has 100,000 parts.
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
