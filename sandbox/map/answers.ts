/** What the map's addresses answer as JSON. All positions are what the map draws: GCJ-02. */

export interface PositionAnswer {
  latitude: number;
  longitude: number;
}

export interface PlaceAnswer extends PositionAnswer {
  uid: string;
  name: string;
  address: string;
}

/** A way on foot along streets and paths. It has no points where none leads. */
export interface WayAnswer {
  points: PositionAnswer[];
  metres: number;
}

/** A city whose map can be kept on the phone. The nationwide overview is one of them. */
export interface CityMapAnswer {
  cityCode: string;
  cityName: string;
  /** In bytes. */
  size: number;
}

export interface CityAnswer {
  /** The nationwide code outside of the cities that are drawn. */
  cityCode: string;
  cityName: string;
}
