/** JSON responses of the map's URLs. All positions are in GCJ-02, as the map is. */

export interface PositionAnswer {
  latitude: number;
  longitude: number;
}

export interface PlaceAnswer extends PositionAnswer {
  uid: string;
  name: string;
  address: string;
}

/** A way on foot. Without points when there is none. */
export interface WayAnswer {
  points: PositionAnswer[];
  metres: number;
}

/** A city whose map can be downloaded. The nationwide overview counts as one. */
export interface CityMapAnswer {
  cityCode: string;
  cityName: string;
  /** In bytes. */
  size: number;
}

export interface CityAnswer {
  /** The nationwide code for positions outside all drawn cities. */
  cityCode: string;
  cityName: string;
}
