/*
 * Paints a woodland path as layers of SVG: a bright glade, four rows of trunks, the path, beams of
 * light and then the figures. drawForest chooses the colours and passes them to drawTrunks, which
 * draws one row at a time from the farthest to the nearest. Both measure from the same middle,
 * which keeps the trunks beside the path.
 */
import { type Ground, outline, repeat, type Stage } from '../land.ts';
import { keepGreen } from '../light.ts';
import { glow, line, mixColors, round, shape } from '../svg.ts';
import { drawGroup, drawWay, type Spot, windingWay } from './hills.ts';

/** The middle of the path, without trunks. */
const middle = 410;

/** A path under bamboo or old trees, with light at its end. */
export function drawForest(season: Stage, figure: 'walker' | 'runner', isBamboo: boolean): string {
  // Bamboo gets an adjusted light, which must also go into the copied stage, or the trunks and
  // figures would still use the season's own.
  const light = isBamboo ? keepGreen(season.light) : season.light;
  const stage = { ...season, light };
  const glade = mixColors(light.sky[2], '#FFF9D0', 0.4);
  const green =
    light.name === 'autumn' && !isBamboo
      ? '#C07A2C'
      : mixColors(light.ground, isBamboo ? '#5DB04A' : '#2F9C5A', 0.5);
  const way = windingWay({ x: middle, y: 372 }, 26, 400);
  // The second person walks right of the centre and the others left. Size follows nearness: 0.3
  // gives 105.5 and 0.66 gives 172.1.
  const spots = [0.3, 0.46, 0.66].map((nearness, person): Spot => {
    const { x, y, width } = way(nearness);
    return [x + (person === 1 ? 0.3 : -0.2) * width, y, 50 + 185 * nearness];
  });
  return [
    shape('M0 0H800V600H0z', [mixColors(glade, green, 0.5), glade, green]),
    glow(middle, 300, 270, '#FFFBE0', 0.9),
    repeat(4, (layer) => drawTrunks(stage, layer, { glade, green, isBamboo })),
    drawWay(way, [mixColors('#FBEFC9', green, 0.1), mixColors('#D9C08A', green, 0.3)]),
    '<path d="M330-20L90 600H230L380-20zM450-20L420 600H540L500-20zM560-20L680 600H770L600-20z" fill="#FFFBE0" opacity=".13"/>',
    drawGroup(stage, figure, spots),
  ].join('');
}

/** A row of trunks with leaves above and bushes below. Row 3 is the nearest. */
function drawTrunks(
  { random, light }: Stage,
  row: number,
  { glade, green, isBamboo }: { glade: string; green: string; isBamboo: boolean },
): string {
  const bark = isBamboo
    ? mixColors(green, light.trees, 0.35)
    : mixColors('#4A3B30', light.trees, 0.4);
  // Row 0 almost melts into the glade, and row 3 has the full bark colour.
  const color = mixColors(mixColors(glade, green, 0.35), bark, row / 3);
  const width = (isBamboo ? 5 : 9) * 1.55 ** row;
  const foot = 385 + row * 42;
  const trunks = repeat(22 - row * 4, () => {
    // The smallest distance from the middle is 30, 96, 162 and 228 for rows 0 to 3, so the gap
    // widens towards the viewer as the path does.
    const away = 30 + row * 66 + random.between(0, 400 - row * 40);
    const x = round(middle + (random.chance(0.5) ? away : -away));
    return `M${x} ${foot + 10}Q${x} ${foot - 200} ${round(x + random.between(-14, 14))}-20`;
  });
  // Butt caps keep each joint 2 long; round caps would lengthen it by the trunk's width.
  const joints = `stroke-dasharray="2 ${24 + row * 14}" style="stroke-linecap:butt"`;
  const leaf = mixColors(mixColors(glade, green, 0.5 + row * 0.12), light.trees, row * 0.2);
  const leaves = repeat(70, () => {
    const x = random.between(-20, 820);
    // Leaves hang lower towards the sides: in row 3 down to 26 in the middle, but to 174 at 400
    // away from it.
    const y = random.between(-30, 26 + (Math.abs(x - middle) / 400) ** 2 * (70 + row * 26));
    return `M${round(x)} ${round(y)}l${round(random.between(-16, 16))} ${round(random.between(14, 30))}`;
  });
  // Adding the row shifts the bumps, so those of different rows don't line up.
  const bushes: Ground = (x) =>
    foot + 18 - 12 * Math.abs(Math.sin(x / 23 + row)) - Math.min(60, Math.abs(x - middle) * 0.09);
  return [
    line(trunks, color, width),
    isBamboo && row > 0 ? line(trunks, mixColors(color, '#F4F7C0', 0.4), width, joints) : '',
    line(leaves, leaf, isBamboo ? 9 : 26, 'opacity=".85"'),
    shape(
      outline(bushes),
      mixColors(mixColors(glade, green, 0.6), mixColors(green, light.trees, 0.75), row / 3.2),
    ),
  ].join('');
}
