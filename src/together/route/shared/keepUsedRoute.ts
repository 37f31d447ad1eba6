/*
 * Mirrors the shared `usedRoute` value into the user's key-value storage and brings it back at the
 * next start. A route passes through `writeRoute` into one JSON string, and `readRoute` rebuilds
 * the track points and protobuf messages from it. Writing goes on until the returned function is
 * called.
 */
import { create, type DescMessage } from '@bufbuild/protobuf';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { GeoPoint } from '#/platform/location/geoPoint';
import { mendMessage } from '#/proto/decodeMessage';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import {
  ListIntelligenceResponseSchema,
  ListRoutePointsResponseSchema,
} from '#/proto/gen/route_pb';
import { type RouteOnMap, usedRoute, usedRouteKey } from './routeChoice';

/**
 * Restores the used route after a reload, also offline, and stores each change of it. Returns a function that stops
 * this.
 */
export function keepUsedRoute(): () => void {
  const { box } = userKeyValueCache;
  let isOver = false;
  const write = () => {
    const route = usedRoute.getValue();
    // Without a route this puts `undefined`. The key then reads as an empty string, for which
    // `readRoute` returns undefined.
    void box.putKeyValue(usedRouteKey, route && writeRoute(route));
  };
  const restore = async () => {
    const route = readRoute(await box.readKeyValueString(usedRouteKey));
    // Reading takes time. A route chosen meanwhile must not be overwritten, and nothing may be
    // restored after the stop.
    if (route && !isOver && !usedRoute.getValue()) usedRoute.setValue(route);
  };
  if (usedRoute.getValue()) write();
  else void restore();
  const stopWriting = usedRoute.subscribe(write);
  return () => {
    isOver = true;
    stopWriting();
  };
}

interface StoredRoute extends Pick<RouteOnMap, 'id' | 'title' | 'lengthMetres'> {
  /**
   * Plain pairs, because JSON doesn't keep the `GeoPoint` class. `readRoute` builds the objects
   * anew.
   */
  track: [latitude: number, longitude: number][];
  /** Written by `messageToProtoJson`. */
  points: string;
  intelligence: string;
}

function writeRoute({ id, title, lengthMetres, track, ...found }: RouteOnMap): string {
  // The converter takes a single message, so each array is wrapped in the list response that has a
  // field for it.
  const points = create(ListRoutePointsResponseSchema, { points: [...found.points] });
  const reports = create(ListIntelligenceResponseSchema, { items: [...found.intelligence] });
  const stored: StoredRoute = {
    id,
    title,
    lengthMetres,
    track: track.map(({ latitude, longitude }) => [latitude, longitude]),
    points: messageToProtoJson(ListRoutePointsResponseSchema, points),
    intelligence: messageToProtoJson(ListIntelligenceResponseSchema, reports),
  };
  return JSON.stringify(stored);
}

function readRoute(text: string): RouteOnMap | undefined {
  if (!text) return undefined;
  const { track, points, intelligence, ...route }: StoredRoute = JSON.parse(text);
  // Points or reports that can't be read become empty lists, so the route and its track stay
  // usable.
  return {
    ...route,
    track: track.map(([latitude, longitude]) => new GeoPoint(latitude, longitude)),
    points: readStored(ListRoutePointsResponseSchema, points)?.points ?? [],
    intelligence: readStored(ListIntelligenceResponseSchema, intelligence)?.items ?? [],
  };
}

/** Earlier versions could store impossible positions, which would break the map at each start. */
function readStored<Schema extends DescMessage>(schema: Schema, text: string) {
  const message = messageFromProtoJson(schema, text);
  if (message) mendMessage(message);
  return message;
}
