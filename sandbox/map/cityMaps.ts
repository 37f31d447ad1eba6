/*
 * Makes the maps that can be downloaded and finds the one a position belongs to. A file comes from
 * going through the zooms, listing the tiles that meet the city's area, drawing them one by one
 * and packing them together. `files` keeps the result by city code, so later requests don't draw
 * again.
 */
import { setImmediate as giveWay } from 'node:timers/promises';
import { Area, type Position } from './ground.ts';
import { cityLands } from './settlements.ts';
import { type Tile, writeTileFile } from './tileFile.ts';
import { extent, maxZoom, TileFrame } from './tileFrame.ts';
import { drawTile } from './tiles.ts';

/** A part of the map that can be downloaded. */
interface CityMap {
  cityCode: string;
  cityName: string;
  area: Area;
  maxZoom: number;
}

const nationwide: CityMap = {
  cityCode: '000',
  cityName: '全国',
  area: new Area(cityLands.flatMap(({ area }) => area.rings)),
  maxZoom: 9,
};

/**
 * The nationwide map must stay first. Its area consists of the cities' own rings, and
 * `findCityMap` searches from the end, so that a city wins over it.
 */
export const cityMaps: readonly CityMap[] = [
  nationwide,
  ...cityLands.map(({ code, name, area }) => ({
    cityCode: code,
    cityName: name,
    area,
    maxZoom,
  })),
];

/** Returns the nationwide map for positions outside all cities. */
export const findCityMap = ([longitude, latitude]: Position): CityMap =>
  cityMaps.findLast(({ area }) => area.contains(longitude, latitude)) ?? nationwide;

const files = new Map<string, Promise<Buffer>>();

/** Returns the map of a city as one file, which is made at the first request. */
export function provideCityFile(city: CityMap): Promise<Buffer> {
  // Keeps the promise, not the finished file, so that requests arriving during the drawing wait
  // for the same one.
  const file = files.get(city.cityCode) ?? drawCityFile(city);
  files.set(city.cityCode, file);
  return file;
}

async function drawCityFile({ cityName, area, maxZoom }: CityMap): Promise<Buffer> {
  const tiles: Tile[] = [];
  for (let zoom = 0; zoom <= maxZoom; zoom++) {
    for (const [column, row] of listTiles(area, zoom)) {
      tiles.push({ zoom, column, row, content: drawTile(zoom, column, row) });
      // Let the sandbox answer other requests.
      await giveWay();
    }
  }
  return writeTileFile(cityName, area, tiles);
}

function listTiles(area: Area, zoom: number): [column: number, row: number][] {
  const world = new TileFrame(zoom, 0, 0);
  const findTile = (at: Position) =>
    world.pointOf(at).map((value) => Math.floor(value / extent)) as [number, number];
  // Rows count southwards, so the northwest corner has the lowest column and row, and the
  // southeast corner the highest.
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
