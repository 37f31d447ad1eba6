import { ApiError } from '../call.ts';
import { jsonReply, notFound, type Reply } from '../reply.ts';
import type { CityAnswer } from './answers.ts';
import type { Position } from './ground.ts';
import { searchPlaces } from './places.ts';
import { findCityLand } from './settlements.ts';
import { drawTile, largestZoom } from './tiles.ts';

/** What a phone gets for all of the country that no city of its own covers. */
const nationwide: CityAnswer = { cityCode: '000', cityName: '全国' };

/** The map of the sandbox's own land: its tiles, its places, its cities. */
export async function answerMap({ pathname, searchParams }: URL): Promise<Reply> {
  const [, , subject = '', ...names] = pathname.split('/');
  switch (subject) {
    case 'tiles':
      return answerTile(names);
    case 'places':
      return jsonReply(
        200,
        searchPlaces(readPosition(searchParams), searchParams.get('keyword') ?? ''),
      );
    case 'city': {
      const land = findCityLand(readPosition(searchParams));
      return jsonReply(200, land ? { cityCode: land.code, cityName: land.name } : nationwide);
    }
    default:
      return notFound();
  }
}

function answerTile(names: readonly string[]): Reply {
  const address = /^(\d+)\/(\d+)\/(\d+)\.mvt$/.exec(names.join('/'));
  const [zoom = 0, column = 0, row = 0] = (address ?? []).slice(1).map(Number);
  const side = 2 ** zoom;
  if (!address || zoom > largestZoom || column >= side || row >= side) return notFound();
  return {
    status: 200,
    headers: {
      'Content-Type': 'application/vnd.mapbox-vector-tile',
      'Cache-Control': 'public, max-age=3600',
    },
    body: drawTile(zoom, column, row),
  };
}

function readPosition(query: URLSearchParams): Position {
  const [longitude, latitude] = ['longitude', 'latitude'].map((name) =>
    Number.parseFloat(query.get(name) ?? ''),
  ) as [number, number];
  if (Number.isFinite(longitude) && Number.isFinite(latitude)) return [longitude, latitude];
  throw new ApiError(400, 'BAD_POSITION', '位置不对');
}
