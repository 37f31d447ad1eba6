/*
 * Answers requests for tiles, places, ways on foot, the city at a position and whole city files.
 * `answerMap` takes the subject from the path, gives `misbehaviour` its turn before any work is
 * done, and then passes the request on. Unknown subjects, tiles and files get a not-found reply,
 * while unreadable positions throw an `ApiError` to the caller.
 */
import { Readable } from 'node:stream';
import { ApiError } from '../call.ts';
import { BrokenConnection, type Misbehaviour } from '../misbehaviour.ts';
import { jsonReply, notFound, type Reply } from '../reply.ts';
import type { CityAnswer, CityMapAnswer } from './answers.ts';
import { cityMaps, findCityMap, provideCityFile } from './cityMaps.ts';
import type { Position } from './ground.ts';
import { searchPlaces } from './places.ts';
import { maxZoom } from './tileFrame.ts';
import { drawTile } from './tiles.ts';
import { findWay } from './ways.ts';

/** The map server. In `misbehave`, its methods are named `map/tiles` and so on. */
export async function answerMap(
  { pathname, searchParams: query }: URL,
  misbehaviour: Misbehaviour,
): Promise<Reply> {
  // `/map/tiles/9/426/210.mvt` starts with an empty part and `map`, which are skipped. The subject
  // is `tiles`, and the name is joined again to `9/426/210.mvt`.
  const [, , subject = '', ...names] = pathname.split('/');
  const name = names.join('/');
  const method = `map/${subject}`;
  await misbehaviour.strike(method);
  switch (subject) {
    case 'tiles':
      return answerTile(name);
    case 'places':
      return jsonReply(200, searchPlaces(readPosition(query), query.get('keyword') ?? ''));
    case 'way':
      return jsonReply(200, findWay(readPair(query.get('from')), readPair(query.get('to'))));
    case 'city': {
      const { cityCode, cityName } = findCityMap(readPosition(query));
      return jsonReply(200, { cityCode, cityName } satisfies CityAnswer);
    }
    case 'cities':
      return name
        ? answerCityFile(name, misbehaviour.find(method).breaksOff)
        : jsonReply(200, await listCityMaps());
    default:
      return notFound();
  }
}

function answerTile(name: string): Reply {
  const address = /^(\d+)\/(\d+)\/(\d+)\.mvt$/.exec(name);
  // Without a match these are 0, and `address` leads to the refusal below. A zoom has `2 ** zoom`
  // tiles a side, so at zoom 2 columns and rows end at 3.
  const [zoom = 0, column = 0, row = 0] = (address ?? []).slice(1).map(Number);
  const side = 2 ** zoom;
  if (!address || zoom > maxZoom || column >= side || row >= side) return notFound();
  return {
    status: 200,
    headers: {
      'Content-Type': 'application/vnd.mapbox-vector-tile',
      'Cache-Control': 'public, max-age=300',
    },
    body: drawTile(zoom, column, row),
  };
}

async function answerCityFile(name: string, breaksOff = false): Promise<Reply> {
  const city = cityMaps.find(({ cityCode }) => name === `${cityCode}.pmtiles`);
  if (!city) return notFound();
  const file = await provideCityFile(city);
  return {
    status: 200,
    headers: {
      'Content-Type': 'application/vnd.pmtiles',
      'Content-Length': String(file.length),
      'Cache-Control': 'no-store',
    },
    body: breaksOff ? Readable.from(sendHalf(file)) : file,
  };
}

/**
 * The headers have promised the full length, so the client notices a broken download instead of
 * taking half a file for a whole one.
 */
function* sendHalf(file: Buffer): Generator<Buffer> {
  yield file.subarray(0, file.length / 2);
  throw new BrokenConnection();
}

/**
 * Sizes are known only from finished files, so the first call waits until every map is drawn.
 * Later calls reuse them.
 */
const listCityMaps = (): Promise<CityMapAnswer[]> =>
  Promise.all(
    cityMaps.map(async (city) => {
      const { cityCode, cityName } = city;
      return { cityCode, cityName, size: (await provideCityFile(city)).length };
    }),
  );

const readPosition = (query: URLSearchParams) =>
  toPosition(query.get('latitude'), query.get('longitude'));

/** Reads "latitude,longitude". */
function readPair(text: string | null): Position {
  const [latitude = '', longitude = ''] = (text ?? '').split(',');
  return toPosition(latitude, longitude);
}

function toPosition(latitude: string | null, longitude: string | null): Position {
  // Missing or empty text becomes NaN, which the next line refuses. `parseFloat` ignores what
  // follows a number, so `30.2abc` reads as 30.2. Longitude goes first here, unlike in the URLs.
  const position = [Number.parseFloat(longitude ?? ''), Number.parseFloat(latitude ?? '')] as const;
  if (position.every(Number.isFinite)) return position;
  throw new ApiError(400, 'BAD_POSITION', '位置不对');
}
