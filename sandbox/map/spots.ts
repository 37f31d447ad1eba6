import { chanceAt, metresBetween, type Position } from './ground.ts';
import { findWater } from './water.ts';

/** In degrees. */
const square = 0.002;
const minSideMetres = 190;

export interface Spot {
  id: string;
  at: Position;
  metres: number;
}

/**
 * Places for pets and chests: one in each square of the land, always the same one, and none in water. Nearest first.
 */
export function listSpotsNear(position: Position, metres: number): Spot[] {
  const [column, row] = position.map((degrees) => Math.floor(degrees / square)) as [number, number];
  const reach = Math.ceil(metres / minSideMetres) + 1;
  const spots: Spot[] = [];
  for (let x = column - reach; x <= column + reach; x++) {
    for (let y = row - reach; y <= row + reach; y++) {
      const at: Position = [(x + chanceAt(x, y, 71)) * square, (y + chanceAt(x, y, 72)) * square];
      const distance = metresBetween(position, at);
      if (distance <= metres && !findWater(at)) {
        spots.push({ id: `${x}-${y}`, at, metres: distance });
      }
    }
  }
  return spots.sort((one, other) => one.metres - other.metres);
}
