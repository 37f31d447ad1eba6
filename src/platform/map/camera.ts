import { GeoPoint } from '#/platform/location/geoPoint';

export interface CameraPosition {
  readonly target: GeoPoint;
  /** Degrees from north, clockwise: what is above on the screen. */
  readonly bearing: number;
  /** Degrees; 0 looks straight down. */
  readonly tilt: number;
  readonly zoom: number;
}

export const initialCamera: CameraPosition = {
  target: new GeoPoint(30.657461, 104.065892),
  bearing: 0,
  tilt: 0,
  zoom: 14,
};
