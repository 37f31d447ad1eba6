import { chanceAt, type Position, wave } from './ground.ts';
import { heightAt } from './hills.ts';
import { findSettlement, isOpenCountry } from './settlements.ts';
import { listAnchors, positionOf } from './streetGrid.ts';
import { findWater } from './water.ts';

export type StreetKind = 'main' | 'street' | 'minor' | 'path';
export type Heading = 'east' | 'north';

/** What leads from one crossing to the next one eastwards or northwards. */
export interface Street {
  kind: StreetKind;
  name: string;
  points: readonly Position[];
}

/** Above these heights such a street goes on as a path. Villages have streets at any height. */
const highest = { main: 260, street: 90, minor: 45 };

/** Every so-manieth line is one. */
export const mainLines = 16;
export const streetLines = 4;
const pathLines = 2;
/** In the open country there are no others. */
const countryLines = 8;

/** So that chance treats both headings differently. */
const seeds = { east: 1, north: 2 };

/** Parts of a line with a name of their own, in steps. */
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
  // Woods have room between their paths.
  if (!isRoad && line % pathLines) return undefined;
  // Between the country lines there are only paths.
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
 * Out in the country some parts of the lines are left out, or the land would look like a chessboard. Each
 * part of a country line ends at a main road, and each part between them at a country line.
 */
function isUsedInCountry(column: number, row: number, heading: Heading): boolean {
  const [line, along] = heading === 'east' ? [row, column] : [column, row];
  if (line % mainLines === 0) return true;
  if (line % streetLines) return false;
  const [length, share] = line % countryLines === 0 ? [countryLines, 0.7] : [streetLines, 0.45];
  return chanceAt(line, Math.floor(along / length), seeds[heading]) < share;
}

const remoteParts = new Map<number, boolean>();

/** Most of the land is far from any settlement, and quickly drawn where that is known. */
export function isRemote(column: number, row: number): boolean {
  const [east, north] = [Math.floor(column / countryLines), Math.floor(row / countryLines)];
  const key = north * 10_000 + east;
  let isFar = remoteParts.get(key);
  if (isFar === undefined) {
    const middle = positionOf((east + 0.5) * countryLines, (north + 0.5) * countryLines);
    // From the middle of a part to its corners, however much it is bent.
    isFar = isOpenCountry(middle, 0.025);
    remoteParts.set(key, isFar);
  }
  return isFar;
}

/** Paths wind between the crossings. */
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

/** The street on which a known place stands is called what the place's address says. */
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
