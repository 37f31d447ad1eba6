/*
 * Invents a route for a seed and draws it over a plain map with a river and two roads. Corners are
 * scattered around a centre in the right part, joined by curves and marked at both ends.
 */
import { seededRandom } from '../random.ts';
import type { Frame } from './index.ts';
import { circle, line, round, shape } from './svg.ts';

/** A way on a map, in its right half: words stand at the left. */
export function drawTrack(seed: string, { width, height }: Frame): string {
  const random = seededRandom(`track ${seed}`);
  const water = random.between(0.2, 0.8) * height;
  const road = random.between(0.2, 0.9) * width;
  const corners = random.integer(6, 10);
  const points = Array.from({ length: corners }, (_, index) => {
    // The corners cover less than 1.8 half turns, so the way stays open: with six, the last one
    // stands at 270 degrees.
    const angle = (index / corners) * Math.PI * 1.8;
    const reach = random.between(0.2, 0.38) * height;
    return [
      round(width * 0.74 + Math.cos(angle) * reach * 1.7),
      round(height / 2 + Math.sin(angle) * reach),
    ] as const;
  });
  const [start = [0, 0], ...others] = points;
  // `others` lacks the first point, so `points[index]` is the corner before this one. It bends the
  // curve, which ends halfway to the next: 0 0, 10 0 and 10 10 give curves to 5 0 and 10 5. The
  // last half is added as a straight line when drawing.
  const way = others.reduce((path, [x, y], index) => {
    const [fromX, fromY] = points[index] ?? start;
    return `${path}Q${fromX} ${fromY} ${round((fromX + x) / 2)} ${round((fromY + y) / 2)}`;
  }, `M${start[0]} ${start[1]}`);
  const end = points.at(-1) ?? start;
  return [
    shape(`M0 0H${width}V${height}H0z`, '#E9F5EC'),
    shape(
      `M0 ${round(water)}Q${width / 3} ${round(water - 60)} ${width * 0.6} ${round(water + 20)}T${width} ${round(water)}V${round(water + 34)}Q${width * 0.7} ${round(water + 70)} ${width / 2} ${round(water + 40)}T0 ${round(water + 46)}z`,
      '#C3E4F5',
    ),
    line(`M${round(road)} 0L${round(road - 80)} ${height}M0 30L${width} ${height - 50}`, '#FFF', 7),
    line(`${way}L${end[0]} ${end[1]}`, '#FFF', 13),
    line(`${way}L${end[0]} ${end[1]}`, '#0AC896', 8),
    circle(start[0], start[1], 9, '#222', 'stroke="#fff" stroke-width="4"'),
    circle(end[0], end[1], 9, '#FF6B57', 'stroke="#fff" stroke-width="4"'),
  ].join('');
}
