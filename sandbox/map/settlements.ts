import { type MeetingPoint, meetingPoints } from '../world/meetingPoints.ts';
import { Area, distanceBetween, type Position, rememberSquares } from './ground.ts';

export interface CityLand {
  code: string;
  name: string;
  area: Area;
}

const sharedBorder: Position[] = [
  [119.33, 30.35],
  [119.42, 30.375],
  [119.5, 30.385],
  [119.6, 30.405],
  [119.68, 30.425],
  [119.75, 30.42],
  [119.84, 30.44],
  [119.93, 30.43],
  [120.02, 30.455],
  [120.1, 30.45],
  [120.2, 30.475],
];

export const cityLands: readonly CityLand[] = [
  {
    code: '330100',
    name: '杭州',
    area: new Area([
      [
        ...sharedBorder,
        [120.3, 30.48],
        [120.42, 30.42],
        [120.5, 30.3],
        [120.47, 30.17],
        [120.32, 30.03],
        [120.12, 29.9],
        [119.95, 29.84],
        [119.8, 29.66],
        [119.6, 29.6],
        [119.4, 29.45],
        [119.2, 29.44],
        [119.0, 29.45],
        [118.87, 29.52],
        [118.9, 29.66],
        [119.08, 29.74],
        [119.3, 29.78],
        [119.47, 29.92],
        [119.52, 30.1],
        [119.42, 30.24],
      ],
    ]),
  },
  {
    code: '330500',
    name: '湖州',
    area: new Area([
      [
        ...sharedBorder.toReversed(),
        [119.27, 30.45],
        [119.37, 30.6],
        [119.5, 30.74],
        [119.6, 30.92],
        [119.66, 31.08],
        [119.8, 31.16],
        [119.95, 31.14],
        [120.02, 31.03],
        [120.2, 30.99],
        [120.42, 30.96],
        [120.52, 30.88],
        [120.48, 30.75],
        [120.33, 30.62],
      ],
    ]),
  },
];

export const findCityLand = ([longitude, latitude]: Position) =>
  cityLands.find(({ area }) => area.contains(longitude, latitude));

/** Streets are dense in the middle of a town and sparse at its edge. */
export interface Town {
  name: string;
  /** The part of an address before the street. */
  district: string;
  at: Position;
  /** The radius in degrees of latitude. */
  reach: number;
  kind: 'city' | 'town' | 'village';
}

const towns: readonly Town[] = (
  [
    ['杭州', '杭州市上城区', 120.175, 30.26, 0.085, 'city'],
    ['拱墅', '杭州市拱墅区', 120.15, 30.325, 0.05, 'town'],
    ['滨江', '杭州市滨江区', 120.21, 30.195, 0.045, 'town'],
    ['萧山', '杭州市萧山区', 120.265, 30.175, 0.05, 'town'],
    ['余杭', '杭州市余杭区', 119.99, 30.28, 0.045, 'town'],
    ['临平', '杭州市临平区', 120.3, 30.42, 0.035, 'town'],
    ['临安', '杭州市临安区', 119.72, 30.235, 0.028, 'town'],
    ['富阳', '杭州市富阳区', 119.945, 30.06, 0.028, 'town'],
    ['桐庐', '杭州市桐庐县', 119.675, 29.8, 0.022, 'town'],
    ['淳安', '杭州市淳安县', 119.04, 29.612, 0.018, 'town'],
    ['湖州', '湖州市吴兴区', 120.095, 30.885, 0.055, 'city'],
    ['南浔', '湖州市南浔区', 120.425, 30.87, 0.028, 'town'],
    ['德清', '湖州市德清县', 119.97, 30.54, 0.03, 'town'],
    ['长兴', '湖州市长兴县', 119.91, 31.01, 0.03, 'town'],
    ['安吉', '湖州市安吉县', 119.68, 30.635, 0.03, 'town'],
  ] as const
).map(([name, district, longitude, latitude, reach, kind]) => ({
  name,
  district,
  at: [longitude, latitude],
  reach,
  kind,
}));

/** Meeting points and the homes of clubs. The map has streets around all of them. */
export const knownPlaces: readonly MeetingPoint[] = Object.values(meetingPoints);

const districtPattern = /^(?:浙江省)?(.+?市.+?[区县])/;
const hamletReach = 0.011;

/** Each known place gets a small village, so that it has streets. */
const hamlets: readonly Town[] = knownPlaces.map(({ name, address, longitude, latitude }) => ({
  name,
  district: districtPattern.exec(address)?.[1] ?? '',
  at: [longitude, latitude],
  reach: hamletReach,
  kind: 'village',
}));

export const settlements = [...towns, ...hamlets];
export const namedTowns = towns;

/** Streets continue up to this multiple of a settlement's radius. */
const outskirts = 1.3;

const listTownsNear = rememberSquares(({ west, south, east, north }) => {
  const middle: Position = [(west + east) / 2, (south + north) / 2];
  const corner = distanceBetween(middle, [east, north]);
  return settlements.filter((town) => isNearTown(middle, town, corner));
});

const isNearTown = (position: Position, { at, reach }: Town, more: number) =>
  distanceBetween(position, at) < reach * outskirts + more;

/** Whether there is no settlement within `around` degrees. */
export const isOpenCountry = (position: Position, around: number) =>
  !settlements.some((town) => isNearTown(position, town, around));

/** Finds the settlement of a position. `outward` is 0 in its middle and 1 at its edge. */
export function findSettlement(position: Position): { town?: Town; outward: number } {
  let nearest: Town | undefined;
  let outward = outskirts;
  for (const town of listTownsNear(position)) {
    const far = distanceBetween(position, town.at) / town.reach;
    if (far >= outward) continue;
    nearest = town;
    outward = far;
  }
  return { town: nearest, outward };
}
