import { chanceAt, type Position, wave } from './ground.ts';
import { heightAt } from './hills.ts';
import { findSettlement } from './settlements.ts';
import { type Crossing, listAnchors, positionOf } from './streetGrid.ts';
import { findWater } from './water.ts';

export type StreetKind = 'main' | 'street' | 'minor' | 'path';
export type Heading = 'east' | 'north';

/** What leads from one crossing to the next one eastwards or northwards. */
export interface Street {
  kind: StreetKind;
  name: string;
  points: readonly Position[];
}

/** Above these heights such a street ends, or goes on as a path. */
const highest = { main: 260, street: 90, minor: 45 };
export const mainLines = 16;
export const streetLines = 4;
/** Parts of a line with a name of their own, in steps. */
const namedLength = 24;

/** In the open country only every eighth line is a road; in the hills there are paths on some more. */
function listLinesBetween(outward: number, isHilly: boolean): number {
  if (outward < 0.6) return 1;
  if (outward < 1) return 2;
  if (outward < 1.3 || isHilly) return 4;
  return 8;
}

export function findStreet(column: number, row: number, heading: Heading): Street | undefined {
  const line = heading === 'east' ? row : column;
  const next: Crossing = heading === 'east' ? [column + 1, row] : [column, row + 1];
  const [start, end] = [positionOf(column, row), positionOf(...next)];
  const middle: Position = [(start[0] + end[0]) / 2, (start[1] + end[1]) / 2];
  const height = heightAt(middle);
  const { outward } = findSettlement(middle);
  if (line % listLinesBetween(outward, height > highest.minor)) return undefined;

  const level = line % mainLines === 0 ? 'main' : line % streetLines === 0 ? 'street' : 'minor';
  const kind = height < highest[level] ? level : 'path';
  const points = kind === 'path' ? drawPath(start, end, heading) : [start, middle, end];
  if (!points.every((point) => isPassable(point, kind))) return undefined;
  return { kind, name: kind === 'path' ? '' : nameStreet(column, row, heading, level), points };
}

function isPassable(point: Position, kind: StreetKind): boolean {
  const water = findWater(point);
  if (!water) return true;
  if (water.bridges === 'all') return kind === 'main' || kind === 'street';
  return water.bridges === 'main' && kind === 'main';
}

/** Paths wind between the crossings. */
function drawPath(start: Position, end: Position, heading: Heading): Position[] {
  const parts = 6;
  const [along, up] = [end[0] - start[0], end[1] - start[1]];
  return Array.from({ length: parts + 1 }, (_, index): Position => {
    const share = index / parts;
    const [x, y] = [start[0] + along * share, start[1] + up * share];
    const aside = 0.3 * Math.sin(Math.PI * share) * wave(x * 900, y * 900 + heading.length);
    return [x - up * aside, y + along * aside];
  });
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
  const chance = chanceAt(line, Math.floor(along / namedLength), heading.length);
  const name = streetNames[Math.floor(chance * streetNames.length)];
  if (level === 'main') return `${name}大道`;
  return `${name}${heading === 'east' ? '路' : level === 'street' ? '街' : '巷'}`;
}
