/*
 * Checks the walk of each sandbox route against the map: it has to stay on land or on water with
 * bridges, and pass within 200 metres of every stop.
 */
import { expect, it } from 'vitest';
import { metresBetween, type Position } from '../map/ground.ts';
import { findWater } from '../map/water.ts';
import { createPeople } from './people.ts';
import { createRoutes, walkOf } from './routes.ts';

const { routes } = createRoutes(createPeople(), Date.now());

it.each(routes)('leads over land, past all its stops: $title', (route) => {
  const { points, stops } = walkOf(route);
  expect(points.length).toBeGreaterThan(1);
  // Two dry points can have water between them, so the middle of each segment is tested too.
  const middles = points.slice(1).map(([x, y], index): Position => {
    const [fromX, fromY] = points[index] as Position;
    return [(fromX + x) / 2, (fromY + y) / 2];
  });
  for (const point of [...points, ...middles]) {
    const water = findWater(point);
    expect(water === undefined || water.bridges !== 'none').toBe(true);
  }
  for (const [index, { at, name }] of route.stops.entries()) {
    expect(metresBetween(at, stops[index] as Position), name).toBeLessThan(200);
  }
});
