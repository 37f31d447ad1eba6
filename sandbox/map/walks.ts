import { metresBetween, type Position } from './ground.ts';
import { heightAt } from './hills.ts';
import { findWay } from './ways.ts';

/** The length, climb and time of a walk. */
export interface Effort {
  metres: number;
  climb: number;
  seconds: number;
}

export interface Walk extends Effort {
  points: readonly Position[];
  /** The position on the walk that is nearest to each stop. */
  stops: readonly Position[];
}

/** In metres. The walk goes to a stop and back only if the way is longer than this. */
const minDetourMetres = 150;

/** Connects the stops along streets and paths. */
export function leadWalk(stops: readonly Position[]): Walk {
  const [first = [], ...others] = stops
    .slice(1)
    .map((stop, index) =>
      findWay(stops[index] as Position, stop).points.map(
        ({ longitude, latitude }): Position => [longitude, latitude],
      ),
    );
  const points = [...first];
  const reached = [first[0]];
  for (const leg of others) {
    let shared = 1;
    while (shared < leg.length && String(leg[shared]) === String(points.at(-1 - shared))) shared++;
    if (measureLength(leg.slice(0, shared)) > minDetourMetres) shared = 1;
    points.splice(points.length - shared + 1);
    reached.push(points.at(-1));
    points.push(...leg.slice(shared));
  }
  reached.push(points.at(-1));
  return { points, stops: reached as Position[], ...measureEffort(points) };
}

const measureLength = (points: readonly Position[]) =>
  points.reduce((sum, point, index) => sum + metresBetween(points[index - 1] ?? point, point), 0);

/** Heights are measured after each of these steps, in metres: smaller ups and downs don't count. */
const heightStep = 40;
const metresPerHour = 4000;
const climbPerHour = 500;

export function measureEffort(points: readonly Position[]): Effort {
  let [metres, climb] = [0, 0];
  points.slice(1).forEach((end, index) => {
    const start = points[index] as Position;
    const length = metresBetween(start, end);
    metres += length;
    const steps = Math.ceil(length / heightStep);
    let height = heightAt(start);
    for (let step = 1; step <= steps; step++) {
      const share = step / steps;
      const next = heightAt([
        start[0] + (end[0] - start[0]) * share,
        start[1] + (end[1] - start[1]) * share,
      ]);
      climb += Math.max(0, next - height);
      height = next;
    }
  });
  const hours = metres / metresPerHour + climb / climbPerHour;
  return {
    metres: Math.round(metres),
    climb: Math.round(climb),
    seconds: Math.round(hours * 3600),
  };
}

/** `share` is the part of the line that is behind the person, from 0 to 1. */
export function findPlaceAlong(points: readonly Position[], share: number): Position {
  const line = measureLine(points);
  return line.placeAt(share * line.metres);
}

/** Measures a line once for many lookups. `reached` has the distance of each point from the start. */
export function measureLine(points: readonly Position[]) {
  let metres = 0;
  const reached = points.map((point, index) => {
    metres += metresBetween(points[index - 1] ?? point, point);
    return metres;
  });
  function placeAt(behind: number): Position {
    let [before, after] = [0, points.length - 1];
    while (after - before > 1) {
      const middle = (before + after) >> 1;
      if ((reached[middle] as number) <= behind) before = middle;
      else after = middle;
    }
    const [start, end] = [points[before], points[after]] as [Position, Position];
    const [from, to] = [reached[before], reached[after]] as [number, number];
    const part = to > from ? Math.min(1, Math.max(0, (behind - from) / (to - from))) : 0;
    return [start[0] + (end[0] - start[0]) * part, start[1] + (end[1] - start[1]) * part];
  }
  return { metres, reached, placeAt };
}
