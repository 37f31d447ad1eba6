import { setImmediate as giveWay } from 'node:timers/promises';
import { Area, type Position } from './ground.ts';
import { cityLands } from './settlements.ts';
import { type Tile, writeTileFile } from './tileFile.ts';
import { extent, largestZoom, TileFrame } from './tileFrame.ts';
import { drawTile } from './tiles.ts';

/** A part of the map that a phone can keep. */
interface CityMap {
  cityCode: string;
  cityName: string;
  area: Area;
  largestZoom: number;
}

const nationwide: CityMap = {
  cityCode: '000',
  cityName: '全国',
  area: new Area(cityLands.flatMap(({ area }) => area.rings)),
  largestZoom: 9,
};

export const cityMaps: readonly CityMap[] = [
  nationwide,
  ...cityLands.map(({ code, name, area }) => ({
    cityCode: code,
    cityName: name,
    area,
    largestZoom,
  })),
];

/** Outside of all cities it is the nationwide map. */
export const findCityMap = ([longitude, latitude]: Position): CityMap =>
  cityMaps.findLast(({ area }) => area.contains(longitude, latitude)) ?? nationwide;

const files = new Map<string, Promise<Buffer>>();

/** The whole map of a city as one file, made when somebody asks for the first time. */
export function provideCityFile(city: CityMap): Promise<Buffer> {
  const file = files.get(city.cityCode) ?? drawCityFile(city);
  files.set(city.cityCode, file);
  return file;
}

async function drawCityFile({ cityName, area, largestZoom }: CityMap): Promise<Buffer> {
  const tiles: Tile[] = [];
  for (let zoom = 0; zoom <= largestZoom; zoom++) {
    for (const [column, row] of listTiles(area, zoom)) {
      tiles.push({ zoom, column, row, content: drawTile(zoom, column, row) });
      // The sandbox answers others meanwhile.
      await giveWay();
    }
  }
  return writeTileFile(cityName, area, tiles);
}

function listTiles(area: Area, zoom: number): [column: number, row: number][] {
  const world = new TileFrame(zoom, 0, 0);
  const findTile = (at: Position) =>
    world.pointOf(at).map((value) => Math.floor(value / extent)) as [number, number];
  const [west, north] = findTile([area.west, area.north]);
  const [east, south] = findTile([area.east, area.south]);
  const tiles: [number, number][] = [];
  for (let column = west; column <= east; column++) {
    for (let row = north; row <= south; row++) {
      if (area.meets(new TileFrame(zoom, column, row))) tiles.push([column, row]);
    }
  }
  return tiles;
}
