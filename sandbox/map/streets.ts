import { chanceAt, type Position, wave } from './ground.ts';
import { heightAt } from './hills.ts';
import { findSettlement, isOpenCountry } from './settlements.ts';
import { listAnchors, positionOf } from './streetGrid.ts';
import { findWater } from './water.ts';

export type StreetKind = 'main' | 'street' | 'minor' | 'path';
export type Heading = 'east' | 'north';

/** The connection from a crossing to the next one, eastwards or northwards. */
export interface Street {
  kind: StreetKind;
  name: string;
  points: readonly Position[];
}

/** In metres. Higher streets become paths, except in villages. */
const highest = { main: 260, street: 90, minor: 45 };

/** Each 16th line of the grid is a main road, each 4th a street. */
export const mainLines = 16;
export const streetLines = 4;
const pathLines = 2;
/** In the open country, only each 8th line has roads. */
const countryLines = 8;

/** Different seeds for both directions. */
const seeds = { east: 1, north: 2 };

/** A street gets a new name after this many steps. */
const namedLength = 24;

export function findStreet(column: number, row: number, heading: Heading): Street | undefined {
  const line = heading === 'east' ? row : column;
  const isInCountryUse = isUsedInCountry(column, row, heading);
  if (!isInCountryUse && isRemote(column, row)) return undefined;
  const start = positionOf(column, row);
  const { town, outward } = findSettlement(start);
  const isInUse = town ? line % countLinesBetween(outward) === 0 : isInCountryUse;
  if (!isInUse) return undefined;

  const end = heading === 'east' ? positionOf(column + 1, row) : positionOf(column, row + 1);
  const middle: Position = [(start[0] + end[0]) / 2, (start[1] + end[1]) / 2];
  const height = heightAt(middle);
  const level = line % mainLines === 0 ? 'main' : line % streetLines === 0 ? 'street' : 'minor';
  const isRoad = town?.kind === 'village' || height < highest[level];
  const kind = isRoad ? level : 'path';
  // Paths in woods are further apart.
  if (!isRoad && line % pathLines) return undefined;
  // In the open country, other lines are only paths.
  if (!town && isRoad && line % countryLines) return undefined;
  const points = isRoad ? [start, middle, end] : drawPath(start, end, heading);
  if (!points.every((point) => isPassable(point, kind))) return undefined;
  return { kind, name: isRoad ? nameStreet(column, row, heading, level) : '', points };
}

function countLinesBetween(outward: number): number {
  if (outward < 0.6) return 1;
  return outward < 1 ? 2 : streetLines;
}

/**
 * Leaves out parts of the lines in the open country, so that it doesn't look like a chessboard. The parts that stay
 * always end at a main road or at another country line.
 */
function isUsedInCountry(column: number, row: number, heading: Heading): boolean {
  const [line, along] = heading === 'east' ? [row, column] : [column, row];
  if (line % mainLines === 0) return true;
  if (line % streetLines) return false;
  const [length, share] = line % countryLines === 0 ? [countryLines, 0.7] : [streetLines, 0.45];
  return chanceAt(line, Math.floor(along / length), seeds[heading]) < share;
}

const remoteParts = new Map<number, boolean>();

/** Cached, since most of the land is far from any settlement. */
export function isRemote(column: number, row: number): boolean {
  const [east, north] = [Math.floor(column / countryLines), Math.floor(row / countryLines)];
  const key = north * 10_000 + east;
  let isFar = remoteParts.get(key);
  if (isFar === undefined) {
    const middle = positionOf((east + 0.5) * countryLines, (north + 0.5) * countryLines);
    // In degrees: enough to reach the corners of a bent part from its middle.
    isFar = isOpenCountry(middle, 0.025);
    remoteParts.set(key, isFar);
  }
  return isFar;
}

/** Makes a winding path between two crossings. */
function drawPath(start: Position, end: Position, heading: Heading): Position[] {
  const parts = 6;
  const [along, up] = [end[0] - start[0], end[1] - start[1]];
  return Array.from({ length: parts + 1 }, (_, index): Position => {
    const share = index / parts;
    const [x, y] = [start[0] + along * share, start[1] + up * share];
    const aside = 0.35 * Math.sin(Math.PI * share) * wave(x * 300, y * 300 + seeds[heading]);
    return [x - up * aside, y + along * aside];
  });
}

function isPassable(point: Position, kind: StreetKind): boolean {
  const water = findWater(point);
  if (!water) return true;
  if (water.bridges === 'all') return kind === 'main' || kind === 'street';
  return water.bridges === 'main' && kind === 'main';
}

const streetNames =
  '文一 文二 环城 解放 庆春 体育 建国 中山 延安 曙光 天目 学院 凤起 青春 望江 秋涛 新塘 江晖 滨盛 莲花 古墩 丰潭 桂花 竹海 春晓 枫桦 云起 采荷 临水 石桥'.split(
    ' ',
  );

let addressStreets: Map<string, string> | undefined;

const partOf = (column: number, row: number, heading: Heading) =>
  heading === 'east'
    ? `east ${row} ${Math.floor(column / namedLength)}`
    : `north ${column} ${Math.floor(row / namedLength)}`;

/** Streets at known places get the names in the addresses of these places. */
function nameAddressStreets(): Map<string, string> {
  const names = new Map<string, string>();
  for (const { crossing, place } of listAnchors()) {
    const name = /[区县镇]([^市区县镇]{1,5}?(?:路|街|大道))/.exec(place.address)?.[1];
    if (!name) continue;
    const part = partOf(...crossing, 'east');
    names.set(names.has(part) ? partOf(...crossing, 'north') : part, name);
  }
  return names;
}

function nameStreet(
  column: number,
  row: number,
  heading: Heading,
  level: 'main' | 'street' | 'minor',
): string {
  addressStreets ??= nameAddressStreets();
  const known = addressStreets.get(partOf(column, row, heading));
  if (known) return known;
  const [line, along] = heading === 'east' ? [row, column] : [column, row];
  const chance = chanceAt(line, Math.floor(along / namedLength), seeds[heading]);
  const name = streetNames[Math.floor(chance * streetNames.length)];
  if (level === 'main') return `${name}大道`;
  return `${name}${heading === 'east' ? '路' : level === 'street' ? '街' : '巷'}`;
}
