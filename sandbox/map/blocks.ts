/*
 * Decides what fills the area between four neighbouring crossings: a park or buildings, and
 * perhaps a named place. Random choices come from `chanceAt` with the block's column and row, so
 * nothing has to be stored and a block gets the same draws at each call. `drawBlock` first rules
 * out unfit ground and then asks `drawPlace`, which repeats the park draw to name the place
 * accordingly.
 */
import { chanceAt, type Position, type Ring } from './ground.ts';
import { heightAt } from './hills.ts';
import { findSettlement } from './settlements.ts';
import { positionOf } from './streetGrid.ts';
import { findStreet, isRemote } from './streets.ts';
import { findWater } from './water.ts';

/** The area between four crossings. */
export interface Block {
  park?: Ring;
  buildings: { outline: Ring; height: number }[];
  place?: LocalPlace;
}

export interface LocalPlace {
  uid: string;
  name: string;
  address: string;
  kind: string;
  at: Position;
}

/**
 * Keeps the draws for one block independent. If two features shared a number, they would go
 * together, and changing a number redraws that feature everywhere.
 */
const subject = { park: 1, place: 2, kind: 3, number: 4, lot: 5, height: 6 };
/** In metres above the plain, except in villages. */
const maxAltitude = 40;
const parkShare = 0.05;
const placeShare = 0.3;

const placeKinds: readonly (readonly [name: string, kind: string])[] = [
  ['地铁站', 'station'],
  ['公交站', 'station'],
  ['小学', 'school'],
  ['中学', 'school'],
  ['便利店', 'shop'],
  ['户外用品店', 'shop'],
  ['茶馆', 'food'],
  ['面馆', 'food'],
  ['咖啡馆', 'food'],
  ['社区医院', 'hospital'],
  ['停车场', 'parking'],
  ['体育馆', 'sport'],
  ['图书馆', 'culture'],
  ['广场', 'square'],
];

const shopNames =
  '半山 拾光 小满 山野 一碗 南风 云上 老街 清河 青禾 松间 鹿鸣 听雨 知味 阿婆 三个朋友 早点来 慢慢走'.split(
    ' ',
  );

/**
 * `chance` must stay below 1, or the index would fall past the end. With the 14 kinds of places,
 * 0.5 gives index 7, 面馆.
 */
const pickFrom = <T>(items: readonly T[], chance: number) =>
  items[Math.floor(chance * items.length)] as T;

/** Undefined in water, on slopes and in the open country. */
export function drawBlock(column: number, row: number, hasBuildings = false): Block | undefined {
  if (isRemote(column, row)) return undefined;
  const corners = [
    positionOf(column, row),
    positionOf(column + 1, row),
    positionOf(column + 1, row + 1),
    positionOf(column, row + 1),
  ] as const;
  const middle: Position = [
    (corners[0][0] + corners[2][0]) / 2,
    (corners[0][1] + corners[2][1]) / 2,
  ];
  const { town, outward } = findSettlement(middle);
  if (!town || outward > 1) return undefined;
  if (town.kind !== 'village' && heightAt(middle) > maxAltitude) return undefined;
  if ([middle, ...corners].some(findWater)) return undefined;

  const within = (east: number, north: number): Position => {
    // Blends the four corners, so that shares of the block fit a skewed grid too: `within(0, 0)`
    // is the first corner, `within(1, 1)` the third.
    const blend = (axis: 0 | 1) =>
      (corners[0][axis] * (1 - east) + corners[1][axis] * east) * (1 - north) +
      (corners[3][axis] * (1 - east) + corners[2][axis] * east) * north;
    return [blend(0), blend(1)];
  };
  const frame = (west: number, south: number, east: number, north: number): Ring => [
    within(west, south),
    within(east, south),
    within(east, north),
    within(west, north),
  ];

  const place = drawPlace(column, row);
  if (chanceAt(column, row, subject.park) < parkShare) {
    return { park: frame(0.08, 0.08, 0.92, 0.92), buildings: [], place };
  }
  if (!hasBuildings) return { buildings: [], place };
  const lots = outward < 0.5 ? 3 : 2;
  const buildings = Array.from({ length: lots * lots }, (_, lot) => {
    // A block has at most 9 lots, so steps of 16 keep the lots of neighbouring columns from
    // sharing a draw.
    const chance = chanceAt(column * 16 + lot, row, subject.lot);
    // At `outward` 0 a fifth of the lots stay empty, at 1 seven tenths.
    if (chance < 0.2 + 0.5 * outward) return undefined;
    const [east, north] = [lot % lots, Math.floor(lot / lots)];
    const room = 0.8 / lots;
    const [west, south] = [0.1 + east * room, 0.1 + north * room];
    const outline = frame(
      west + room * 0.1,
      south + room * (0.1 + 0.3 * (1 - chance)),
      west + room * (0.55 + 0.35 * chance),
      south + room * 0.88,
    );
    // Cubing makes tall buildings rare: at `outward` 0 a draw of 0.5 gives a height of 17, one of
    // 0.9 gives 72. At `outward` 1 each building has 6.
    const tall = chanceAt(column * 16 + lot, row, subject.height) ** 3;
    return { outline, height: Math.round(6 + 90 * tall * (1 - outward)) };
  });
  return { buildings: buildings.filter((building) => building !== undefined), place };
}

/** Places are on the street south of their block. */
function drawPlace(column: number, row: number): LocalPlace | undefined {
  // Must match the test in `drawBlock`, or a 公园 would be named where buildings stand.
  const isPark = chanceAt(column, row, subject.park) < parkShare;
  if (!isPark && chanceAt(column, row, subject.place) > placeShare) return undefined;
  const street = findStreet(column, row, 'east');
  if (!street || street.kind === 'path') return undefined;
  const at = street.points[1] as Position;
  const number = 1 + Math.floor(998 * chanceAt(column, row, subject.number));
  const chance = chanceAt(column, row, subject.kind);
  const [suffix, kind] = isPark ? (['公园', 'park'] as const) : pickFrom(placeKinds, chance);
  // The house number also picks a shop's name. It is at most 998, so the share stays below 1:
  // number 500 gives index 9, 青禾.
  const isShop = kind === 'shop' || kind === 'food';
  // Without its ending the street can name a place: 文一路 and 小学 become 文一小学.
  const streetName = street.name.replace(/(大道|路|街|巷)$/, '');
  return {
    uid: `block-${column}-${row}`,
    name: `${isShop ? pickFrom(shopNames, number / 1000) : streetName}${suffix}`,
    address: `${findSettlement(at).town?.district ?? ''}${street.name} ${number} 号`,
    kind,
    at,
  };
}
