import { create } from '@bufbuild/protobuf';
import { type LatLng, LatLngSchema } from '#/proto/gen/types_pb';

/** In degrees. The datum isn't part of the type. */
export interface Coordinates {
  readonly latitude: number;
  readonly longitude: number;
}

/** Coordinates that are normalized to the valid range. */
export class GeoPoint implements Coordinates {
  /** From -90 to 90. */
  readonly latitude: number;
  /** From -180 up to, but not including, 180. */
  readonly longitude: number;
  /** Makes the type nominal: plain objects are refused. */
  declare private readonly isNormalized: true;

  constructor(latitude: number, longitude: number) {
    this.latitude = Math.min(90, Math.max(-90, latitude));
    const turned = (longitude + 180) % 360;
    this.longitude = (turned < 0 ? turned + 360 : turned) - 180;
  }
}

/** Keeps the datum of the message. */
export function coordinateFromLatLngMessage({ latitude, longitude }: LatLng): GeoPoint {
  return new GeoPoint(latitude, longitude);
}

export function toLatLngMessage({ latitude, longitude }: GeoPoint): LatLng {
  return create(LatLngSchema, { latitude, longitude });
}
