/*
 * Draws lakes and rivers from short plans and finds the water at a position. A lake grows from its
 * middle, its reach and a wavy shore, a river from a few points of its course and two widths.
 * `listWater` computes the outlines once and keeps them, and `findWater` tests only those that
 * meet the square around a position. Coordinates and sizes are in degrees, with the longitude
 * first.
 */
import { Area, type Position, type Ring, rememberSquares, wave } from './ground.ts';

export interface Water {
  name: string;
  area: Area;
  /** The kinds of streets that have bridges over it. */
  bridges: 'none' | 'main' | 'all';
}

/**
 * Without `northBays` the whole shore uses `bays`, and without `islands` there are none.
 */
interface LakePlan {
  name: string;
  at: Position;
  /** From the middle to the shore, in degrees. */
  reach: readonly [east: number, north: number];
  /** The irregularity of the shore. `northBays` replaces it in the north. */
  bays: number;
  northBays?: number;
  islands?: number;
}

/**
 * Names can repeat: the two entries of 湘湖 are separate outlines. The map's labels read this list,
 * too.
 */
export const lakes: readonly LakePlan[] = [
  { name: '西湖', at: [120.14, 30.245], reach: [0.0155, 0.0142], bays: 0.09 },
  { name: '湘湖', at: [120.2135, 30.1465], reach: [0.0055, 0.0034], bays: 0.1 },
  { name: '湘湖', at: [120.233, 30.138], reach: [0.007, 0.0055], bays: 0.14 },
  { name: '青山湖', at: [119.772, 30.2495], reach: [0.011, 0.0075], bays: 0.12 },
  { name: '千岛湖', at: [119.03, 29.555], reach: [0.12, 0.045], bays: 0.1, islands: 16 },
  { name: '太湖', at: [120.2, 31.2], reach: [0.27, 0.248], bays: 0.012, northBays: 0.22 },
  { name: '下渚湖', at: [120.043, 30.521], reach: [0.012, 0.0065], bays: 0.12 },
  { name: '西溪湿地', at: [120.061, 30.272], reach: [0.006, 0.0034], bays: 0.16 },
];

interface RiverPlan {
  name: string;
  bridges: 'main' | 'all';
  /** Half the width in degrees, at the spring and at the mouth. */
  width: readonly [number, number];
  /**
   * Listed from the end with the first width to the end with the second.
   */
  course: readonly Position[];
}

const rivers: RiverPlan[] = [
  {
    name: '钱塘江',
    bridges: 'main',
    width: [0.0016, 0.0055],
    course: [
      [119.13, 29.54],
      [119.28, 29.5],
      [119.45, 29.5],
      [119.56, 29.59],
      [119.648, 29.69],
      [119.662, 29.76],
      [119.69, 29.82],
      [119.72, 29.88],
      [119.8, 29.94],
      [119.88, 30.0],
      [119.955, 30.04],
      [120.03, 30.06],
      [120.085, 30.14],
      [120.13, 30.188],
      [120.18, 30.206],
      [120.225, 30.236],
      [120.27, 30.28],
      [120.34, 30.3],
      [120.44, 30.31],
      [120.62, 30.36],
    ],
  },
  {
    name: '京杭大运河',
    bridges: 'all',
    width: [0.0004, 0.0005],
    course: [
      [120.207, 30.228],
      [120.19, 30.262],
      [120.165, 30.285],
      [120.139, 30.303],
      [120.138, 30.325],
      [120.16, 30.37],
      [120.19, 30.45],
      [120.24, 30.52],
      [120.33, 30.62],
      [120.41, 30.72],
      [120.47, 30.8],
      [120.62, 30.85],
    ],
  },
  {
    name: '东苕溪',
    bridges: 'all',
    width: [0.0004, 0.0008],
    course: [
      [119.78, 30.252],
      [119.82, 30.28],
      [119.93, 30.31],
      [119.965, 30.42],
      [120.01, 30.56],
      [120.07, 30.7],
      [120.06, 30.84],
      [120.09, 30.92],
      [120.11, 31.02],
    ],
  },
  {
    name: '西苕溪',
    bridges: 'all',
    width: [0.0002, 0.0007],
    course: [
      [119.64, 30.46],
      [119.67, 30.54],
      [119.71, 30.64],
      [119.8, 30.75],
      [119.93, 30.85],
      [120.062, 30.86],
    ],
  },
];

/**
 * Shared by all callers once it is set.
 */
let drawn: readonly Water[] | undefined;

/** Lakes and rivers with their outlines, computed at the first call. */
export function listWater(): readonly Water[] {
  drawn ??= [
    ...lakes.map(
      (plan): Water => ({
        name: plan.name,
        area: new Area(drawLake(plan)),
        bridges: 'none',
      }),
    ),
    ...rivers.map(
      (plan): Water => ({
        name: plan.name,
        area: new Area([drawRiver(plan)]),
        bridges: plan.bridges,
      }),
    ),
  ];
  return drawn;
}

/**
 * The outlines are first needed when a square is looked up, not when the module loads.
 */
const listWaterNear = rememberSquares((square) =>
  listWater().filter(({ area }) => area.meets(square)),
);

/**
 * Undefined on dry land. Lakes are listed before rivers, so where both cover a position the lake
 * is found, which has no bridges.
 */
export const findWater = (position: Position) =>
  listWaterNear(position).find(({ area }) => area.contains(position[0], position[1]));

function drawLake(plan: LakePlan): Ring[] {
  const {
    at: [x, y],
    reach: [east, north],
    bays,
    northBays = bays,
    islands = 0,
  } = plan;
  // Shores and islands share this, so islands get the lake's own `bays`. The ring starts in the
  // east, turns towards the north and doesn't repeat its first point.
  const drawShore = (
    centre: Position,
    reachEast: number,
    reachNorth: number,
    corners: number,
  ): Ring =>
    Array.from({ length: corners }, (_, index) => {
      const angle = (2 * Math.PI * index) / corners;
      // The sine is above 0 only in the northern half, so the south keeps `bays`. With 0.012 and
      // 0.22, the value is 0.012 in the east, 0.116 at 30 degrees and 0.22 in the north.
      const winding = bays + (northBays - bays) * Math.max(0, Math.sin(angle));
      // The wave gets the cosine and sine rather than the angle, so that the shore meets itself
      // without a jump after a full turn. The centre shifts the wave, which varies the shape from
      // one lake or island to another.
      const far = 1 + winding * wave(Math.cos(angle) * 1.3 + centre[0], Math.sin(angle) * 1.3);
      return [
        centre[0] + reachEast * far * Math.cos(angle),
        centre[1] + reachNorth * far * Math.sin(angle),
      ];
    });
  const shore = drawShore([x, y], east, north, 120);
  const isles = Array.from({ length: islands }, (_, index) => {
    // The golden angle distributes any number of islands evenly.
    const angle = index * 2.39996;
    // The root keeps the islands from crowding in the middle, since the area grows with the square
    // of the distance. Of 16 islands, the first is at 0.15 of the reach and the last at 0.84, so
    // their middles stay clear of the shore.
    const far = 0.85 * Math.sqrt((index + 0.5) / islands);
    // The sizes repeat in threes: 0.0025, 0.0047 and 0.0069.
    const size = 0.0025 + 0.0022 * (index % 3);
    return drawShore(
      [x + east * far * Math.cos(angle), y + north * far * Math.sin(angle)],
      size * 1.5,
      size,
      24,
    ).toReversed();
  });
  // The shore comes first. The islands run in the opposite direction, as holes in a polygon do.
  return [shore, ...isles];
}

function drawRiver({ width: [first, last], course }: RiverPlan): Ring {
  const middle = smoothCourse(course);
  const banks = middle.map(([x, y], index): [Position, Position] => {
    // At both ends, the point itself replaces the missing neighbour, so the direction comes from
    // one side only.
    const [beforeX, beforeY] = middle[Math.max(0, index - 1)] as Position;
    const [nextX, nextY] = middle[Math.min(middle.length - 1, index + 1)] as Position;
    const [along, up] = [nextX - beforeX, nextY - beforeY];
    // Grows evenly along the river. For 钱塘江, halfway through its 228 points, it is 0.0016 + 0.0039
    // / 2 = 0.00355.
    const half = first + ((last - first) * index) / middle.length;
    // Scales the direction to half the width; swapping its parts and one sign turns it by 90
    // degrees. A river that goes east by 0.01 with a half width of 0.002 has a scale of 0.2 and
    // its left bank 0.002 to the north. The two neighbours must differ, or this divides by zero.
    const scale = half / Math.hypot(along, up);
    return [
      [x - up * scale, y + along * scale],
      [x + up * scale, y - along * scale],
    ];
  });
  // Down one bank and back along the other. Without the reversal the ring would cross itself.
  return [...banks.map(([left]) => left), ...banks.map(([, right]) => right).toReversed()];
}

/** Draws a smooth curve through all points. */
function smoothCourse(course: readonly Position[]): Position[] {
  const steps = 12;
  // Repeats the first and last points for sections that lack a neighbour.
  const pointAt = (index: number) =>
    course[Math.min(course.length - 1, Math.max(0, index))] as Position;
  return course.slice(1).flatMap((_, index) =>
    Array.from({ length: steps }, (_, step): Position => {
      // Stops at 11/12, because the next section begins with its own first point. Otherwise joints
      // would be doubled.
      const along = step / steps;
      // A Catmull-Rom spline for one axis. It is `from` at 0 and nears `to` at 1, while the outer
      // two points set the slope, so that sections join without a kink. For 0, 0, 1, 1 it is 0.5
      // halfway.
      const blend = (axis: 0 | 1) => {
        const [before, from, to, after] = [-1, 0, 1, 2].map(
          (offset) => pointAt(index + offset)[axis],
        ) as [number, number, number, number];
        return (
          from +
          0.5 *
            along *
            (to -
              before +
              along *
                (2 * before -
                  5 * from +
                  4 * to -
                  after +
                  along * (3 * (from - to) + after - before)))
        );
      };
      return [blend(0), blend(1)];
    }),
  );
}
