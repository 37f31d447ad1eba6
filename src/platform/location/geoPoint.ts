import { create } from '@bufbuild/protobuf';
import { type LatLng, LatLngSchema } from '#/proto/gen/types_pb';

/** Degrees. Whoever holds a position knows its datum; the value doesn't tell. */
export interface Coordinates {
  readonly latitude: number;
  readonly longitude: number;
}

/** A position on the globe, whatever numbers it was made of. */
export class GeoPoint implements Coordinates {
  /** From -90 to 90. */
  readonly latitude: number;
  /** From -180 up to, but not including, 180. */
  readonly longitude: number;
  /** Keeps other objects from passing for one. */
  declare private readonly isNormalized: true;

  constructor(latitude: number, longitude: number) {
    this.latitude = Math.min(90, Math.max(-90, latitude));
    const turned = (longitude + 180) % 360;
    this.longitude = (turned < 0 ? turned + 360 : turned) - 180;
  }
}

/** In the datum that the field it comes from names. */
export function coordinateFromLatLngMessage({ latitude, longitude }: LatLng): GeoPoint {
  return new GeoPoint(latitude, longitude);
}

export function toLatLngMessage({ latitude, longitude }: GeoPoint): LatLng {
  return create(LatLngSchema, { latitude, longitude });
}
