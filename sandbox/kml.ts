/*
 * Extracts a recorded track from KML text by pattern matching, without an XML parser. Lines and
 * timed points end up in one list of places, converted from WGS-84 to the GCJ-02 coordinates of
 * the map.
 */
import { wgs84ToGcj02 } from '#/platform/location/datum';
import type { Position } from './map/ground.ts';

/**
 * Points are pairs with the longitude first.
 */
export interface RecordedTrack {
  points: Position[];
  /** Milliseconds. Undefined when the file has no times. */
  startedAt?: number;
  endedAt?: number;
}

/** Reads the formats of other apps and watches: lines, or points with times. Single places aren't a track. */
export function readKml(text: string): RecordedTrack {
  const lines = listContents(text, 'coordinates').map((line) =>
    line
      .trim()
      .split(/\s+/)
      .map((place) => place.split(',')),
  );
  // Here spaces separate the numbers of one place; in "coordinates" they separate places, and
  // commas the numbers.
  const fixes = listContents(text, 'coord').map((place) => place.trim().split(/\s+/));
  // Unreadable times are dropped. The first and last that remain count as start and end, in file
  // order.
  const times = listContents(text, 'when')
    .map((time) => Date.parse(time))
    .filter(Number.isFinite);
  return {
    points: [...lines.filter((line) => line.length > 1).flat(), ...fixes].flatMap(readPlace),
    startedAt: times[0],
    endedAt: times.at(-1),
  };
}

/**
 * Accepts a namespace prefix, as in "gx:coord". The ">" right after the name keeps "coord" from
 * matching "coordinates".
 */
const listContents = (text: string, element: string): string[] =>
  [...text.matchAll(new RegExp(`<(?:\\w+:)?${element}>([^<]*)<`, 'g'))].map(
    ([, content = '']) => content,
  );

function readPlace(numbers: readonly string[]): Position[] {
  const [longitude = Number.NaN, latitude = Number.NaN] = numbers.map(Number.parseFloat);
  // Written as a negation so that NaN is refused too: comparisons with it are false. A place
  // without a latitude is thus skipped.
  if (!(Math.abs(longitude) <= 180 && Math.abs(latitude) <= 90)) return [];
  const place = wgs84ToGcj02({ latitude, longitude });
  return [[place.longitude, place.latitude]];
}
