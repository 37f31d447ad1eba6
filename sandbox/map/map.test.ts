/*
 * Tests the map mostly through its URLs, as a client uses it, and the file writer directly. Places
 * and ways are compared with the streets that are drawn, by measuring the distance to the nearest
 * line, so that the tests hold the search, the ways and the picture together. Files are read back
 * with the `pmtiles` library instead of code of our own. The last test changes the behaviour of
 * the shared sandbox and has to reset it.
 */
import { PMTiles } from 'pmtiles';
import { expect, it } from 'vitest';
import { provideSandbox } from '../testSandbox.ts';
import { meetingPoints } from '../world/meetingPoints.ts';
import type { CityAnswer, PlaceAnswer, PositionAnswer, WayAnswer } from './answers.ts';
import { drawStreets } from './streetLayer.ts';
import { writeTileFile } from './tileFile.ts';
import { extent, maxZoom, type Point, TileFrame } from './tileFrame.ts';
import { findWater } from './water.ts';

const sandbox = provideSandbox();
/** Milliseconds. The first request computes the land, which is slow on a busy machine. */
const whileDrawing = 20_000;
const ask = (path: string) => fetch(`${sandbox.url}/map/${path}`);
const askFor = async <T>(path: string): Promise<T> => (await ask(path)).json();

/**
 * Latitude first, as the `way` URL expects, whereas a `Position` starts with the longitude.
 */
const write = ({ latitude, longitude }: PositionAnswer) => `${latitude},${longitude}`;
const findWay = (from: PositionAnswer, to: PositionAnswer) =>
  askFor<WayAnswer>(`way?from=${write(from)}&to=${write(to)}`);
const searchPlaces = ({ latitude, longitude }: PositionAnswer, keyword = '') =>
  askFor<PlaceAnswer[]>(
    `places?latitude=${latitude}&longitude=${longitude}&keyword=${encodeURIComponent(keyword)}`,
  );

/**
 * The frame of tile 0, 0 counts its units from the northwest corner of the world, and a tile is
 * `extent` units wide, so the division gives column and row.
 */
function findTile({ latitude, longitude }: PositionAnswer, zoom: number): [number, number] {
  const at = new TileFrame(zoom, 0, 0).pointOf([longitude, latitude]);
  return at.map((value) => Math.floor(value / extent)) as [number, number];
}

/** Metres to the nearest street or path on the map. */
function measureToStreet(position: PositionAnswer): number {
  // Looks only at what is drawn for the position's own tile, at the zoom with the finest detail.
  const frame = new TileFrame(maxZoom, ...findTile(position, maxZoom));
  const lines = drawStreets(frame).flatMap(({ geometry }) => geometry as Point[][]);
  const [x, y] = frame.pointOf([position.longitude, position.latitude]);
  const distances = lines.flatMap((line) =>
    line.slice(1).map((end, index) => {
      const [startX, startY] = line[index] as Point;
      const [along, down] = [end[0] - startX, end[1] - startY];
      // How far along the segment the nearest point lies, from 0 at its start to 1 at its end. For
      // a segment from 0, 0 to 10, 0 and a position at 4, 3 it is 40 / 100 = 0.4, and the distance
      // is 3. `|| 1` avoids dividing by zero when both ends are the same.
      const share = ((x - startX) * along + (y - startY) * down) / (along ** 2 + down ** 2 || 1);
      // Past an end, the end itself is nearest: a share of 1.3 becomes 1.
      const within = Math.min(1, Math.max(0, share));
      return Math.hypot(startX + along * within - x, startY + down * within - y);
    }),
  );
  // Holds for `maxZoom` only, since a unit covers twice the distance at each lower zoom.
  const metresPerUnit = 0.52;
  // In a tile without streets this is Infinity, so the expectations fail as they should.
  return Math.min(...distances) * metresPerUnit;
}

it.each(Object.values(meetingPoints))(
  'has $name on land, at a street or path that leads on',
  async (place) => {
    expect(findWater([place.longitude, place.latitude])).toBeUndefined();
    expect(measureToStreet(place)).toBeLessThan(2);
    // A meeting point must be its own nearest result. The last of the others then serves as a
    // destination, to show that the street isn't cut off.
    const [itself, ...others] = await searchPlaces(place);
    expect(itself).toMatchObject(place);
    const { metres } = await findWay(place, others.at(-1) as PlaceAnswer);
    expect(metres).toBeGreaterThan(0);
  },
  whileDrawing,
);

it.each([
  ['around a lake', meetingPoints.baoshi, meetingPoints.longjing],
  ['over a river', meetingPoints.balcony, meetingPoints.aoti],
  ['through hills', meetingPoints.moganTown, meetingPoints.moganPeak],
])('leads %s on streets and paths', async (_, from, to) => {
  const { points, metres } = await findWay(from, to);
  // The way has to begin and end at the very positions asked for, not just at points of the
  // streets nearby.
  expect(points.at(0)).toEqual({ latitude: from.latitude, longitude: from.longitude });
  expect(points.at(-1)).toEqual({ latitude: to.latitude, longitude: to.longitude });
  expect(metres).toBeGreaterThan(1000);
  // The middles reveal a way that cuts across between two points which are both on streets.
  // `slice(1)` shifts the indexes, so `points[index]` is the point before.
  const middles = points.slice(1).map((point, index) => ({
    latitude: (point.latitude + (points[index] as PositionAnswer).latitude) / 2,
    longitude: (point.longitude + (points[index] as PositionAnswer).longitude) / 2,
  }));
  for (const point of [...points, ...middles]) expect(measureToStreet(point)).toBeLessThan(2);
});

it('finds no way outside the land', async () => {
  const beijing = { latitude: 39.9, longitude: 116.4 };
  expect(await findWay(meetingPoints.baoshi, beijing)).toEqual({ points: [], metres: 0 });
});

it('finds places by name or address, nearest first, at any distance', async () => {
  const inBeijing = { latitude: 39.9, longitude: 116.4 };
  const [first] = await searchPlaces(inBeijing, '贡茶院');
  expect(first?.name).toBe('大唐贡茶院');
  const byAddress = await searchPlaces(meetingPoints.imperial, '富春江镇');
  expect(byAddress.map(({ name }) => name)).toContain('桐庐芦茨村委会');
  expect(await searchPlaces(inBeijing, '没有这个地方')).toEqual([]);
});

it.each([
  ['杭州', '330100', meetingPoints.qiandao],
  ['湖州', '330500', meetingPoints.longwang],
  ['全国', '000', { latitude: 39.9, longitude: 116.4 }],
])('knows what lies in %s', async (cityName, cityCode, { latitude, longitude }) => {
  const path = `city?latitude=${latitude}&longitude=${longitude}`;
  expect(await askFor<CityAnswer>(path)).toEqual({ cityCode, cityName });
});

const openTileFile = (file: ArrayBuffer) =>
  new PMTiles({
    // The reader asks for ranges of bytes, as it would over the network, and slices of the buffer
    // answer it. One fixed key is enough, as each reader has a single source.
    getKey: () => 'file',
    getBytes: async (offset, length) => ({ data: file.slice(offset, offset + length) }),
  });

it(
  'sends a whole map as one file, with the same tiles as one by one',
  async () => {
    const answer = await ask('cities/000.pmtiles');
    const file = await answer.arrayBuffer();
    expect(answer.headers.get('content-length')).toBe(String(file.byteLength));
    const tiles = openTileFile(file);
    // Hides the imported `maxZoom`. The loop has to end where the file does, and the nationwide
    // map is drawn only up to zoom 9.
    const { minZoom, maxZoom } = await tiles.getHeader();
    for (let zoom = minZoom; zoom <= maxZoom; zoom++) {
      const [column, row] = findTile(meetingPoints.guzhu, zoom);
      const single = await (await ask(`tiles/${zoom}/${column}/${row}.mvt`)).arrayBuffer();
      // Two empty tiles would be equal as well, so this makes sure that there is something to
      // compare.
      expect(single.byteLength).toBeGreaterThan(0);
      expect((await tiles.getZxy(zoom, column, row))?.data).toEqual(single);
    }
  },
  whileDrawing,
);

it('writes thousands of tiles so that each is found again', async () => {
  // Lays the tiles out in rows of 63: tile 100 gets column 13637 and row 6701. Contents are
  // repeated 1 to 40 times, so their lengths differ and a wrong offset or length would show.
  const tiles = Array.from({ length: 4000 }, (_, index) => ({
    zoom: 14,
    column: 13600 + (index % 63),
    row: 6700 + Math.floor(index / 63),
    content: Buffer.from(`tile ${index}`.repeat(1 + (index % 40))),
  }));
  const file = await writeTileFile('test', { west: 119, south: 29, east: 120, north: 30 }, tiles);
  // Copies the bytes first, because a `Buffer` can be a view into a larger `ArrayBuffer`, where
  // offsets would start elsewhere.
  const reader = openTileFile(new Uint8Array(file).buffer);
  // Samples 71 tiles, from index 0 to 3990. One that isn't found turns into the text "undefined"
  // below and fails the comparison.
  for (const { zoom, column, row, content } of tiles.filter((_, index) => index % 57 === 0)) {
    const found = await reader.getZxy(zoom, column, row);
    expect(String(found && Buffer.from(found.data))).toBe(String(content));
  }
  // One column west of the first tile: a gap must not be answered with a neighbour.
  expect(await reader.getZxy(14, 13599, 6700)).toBeUndefined();
});

it('breaks off in the middle of a file when a test asks for it', async () => {
  const misbehaviour = `${sandbox.url}/sandbox/misbehave`;
  const mishap = { method: 'map/cities', breaksOff: true };
  await fetch(misbehaviour, { method: 'POST', body: JSON.stringify(mishap) });
  const answer = await ask('cities/000.pmtiles');
  // Resets the sandbox before any expectation can fail, so that the mishap doesn't reach other
  // requests. The answer is already under way with its broken body, so this doesn't mend it.
  await fetch(misbehaviour, { method: 'DELETE' });
  expect(answer.headers.get('content-length')).not.toBeNull();
  // `ask` succeeds because the headers arrive intact; only reading the body fails.
  await expect(answer.arrayBuffer()).rejects.toThrow();
});
