import type { Message } from '@bufbuild/protobuf';
import { filterParts } from '#/proto/decodeMessage';
import type { LatLng } from '#/proto/gen/types_pb';
import { ApiError } from '../call.ts';

/**
 * Refuses NaN, infinite and immense numbers and impossible coordinates: other phones would get them. Zeros are allowed,
 * since phones send them when they don't know their position.
 */
export function refuseImpossibleNumbers(message: Message): void {
  filterParts({ message }, (part) => {
    const isOnGlobe = part.$typeName !== 'ov.types.LatLng' || isGlobal(part as LatLng);
    if (isOnGlobe && Object.values(part).flat().every(isNumeric)) return true;
    throw new ApiError(400, 'BAD_NUMBER', '位置或数据不对');
  });
}

const isGlobal = ({ latitude, longitude }: LatLng) =>
  Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180;

const isNumeric = (value: unknown) =>
  typeof value === 'bigint'
    ? Number.isSafeInteger(Number(value))
    : typeof value !== 'number' || Number.isFinite(value);
