import { GeoPoint } from '#/platform/location/geoPoint';

export interface CameraPosition {
  readonly target: GeoPoint;
  /** The compass direction at the top of the screen, in degrees clockwise from north. */
  readonly bearing: number;
  /** In degrees. 0 looks straight down. */
  readonly tilt: number;
  readonly zoom: number;
}

export const initialCamera: CameraPosition = {
  target: new GeoPoint(30.657461, 104.065892),
  bearing: 0,
  tilt: 0,
  zoom: 14,
};
