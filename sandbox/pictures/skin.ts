/*
 * Draws the scenery for the bottom of a banner or card, in units where the width is 800. Hills,
 * trees and either a camp or a lake are layered from back to front, then scaled to the frame. What
 * lies behind decides the last step: a sky is added, nothing is added, or a mask fades the land.
 */
import { seededRandom } from '../random.ts';
import { drawFigure, dressGroup } from './figures.ts';
import type { Frame } from './index.ts';
import { drawTree, drawTreeLine, mountainGround, outline, repeat, rollingGround } from './land.ts';
import { type Light, lights } from './light.ts';
import { drawTent } from './motifs/camp.ts';
import { line, mixColors, place, round, shape } from './svg.ts';

/**
 * A seed that ends with no known light gets the first one, without using the generator, so
 * `drawSkin` and `drawSkinColor` agree on the colours.
 */
const lightOf = (seed: string): Light =>
  lights.find(({ name }) => seed.endsWith(name)) ?? (lights[0] as Light);

/**
 * The landscape of a brand: tents for "camping", otherwise water with a person on it. The sky is transparent, so that
 * the card or photo behind it is visible. On cards, the side with the text is pale.
 */
export function drawSkin(
  seed: string,
  { width, height }: Frame,
  behind: 'card' | 'photo' | 'sky',
): string {
  const random = seededRandom(`skin ${seed}`);
  const light = lightOf(seed);
  // The height of the frame in units of the drawing: 400 by 100 gives 200, which the scale of 0.5
  // turns back into 100.
  const bottom = (800 * height) / width;
  const far = mountainGround(random, bottom - 62, 52);
  const near = rollingGround(random, bottom - 50, 16);
  const isCamp = seed.startsWith('camping');
  const water = mixColors(light.sky[0], light.nearHills, 0.7);
  const [wear] = dressGroup(random, 1);
  // Camp and lake are both built for each seed, though only one is shown. Both draw random
  // numbers, so skipping the unused one would change the tree line that is drawn later.
  const camp = [
    repeat(9, (tree) => {
      const x = 385 + tree * 50 + random.between(-20, 20);
      return drawTree({ random, light }, x, near(x) + 6, random.between(34, 62));
    }),
    place(455, near(455) + 22, 0.5, drawTent('#F2994A', true)),
    place(545, near(545) + 14, 0.36, drawTent('#2FB98A', true)),
  ];
  const waves = repeat(16, () => {
    const start = `${round(random.between(0, 760))} ${round(bottom - random.between(4, 38))}`;
    return `M${start}h${round(random.between(14, 60))}`;
  });
  const lake = [
    line(waves, '#fff', 2, 'opacity=".4"'),
    wear ? drawFigure('paddler', wear, { x: 490, y: bottom - 26, height: 66 }) : '',
  ];
  const land = [
    shape(outline(far, bottom + 5), [light.farHills, light.nearHills], 'opacity=".7"'),
    drawTreeLine(random, near, light.nearHills, 9),
    shape(
      outline(near, bottom + 5),
      isCamp ? [light.nearHills, light.ground] : [water, light.ground],
    ),
    ...(isCamp ? camp : lake),
  ].join('');
  const scaled = `<g transform="scale(${width / 800})">${land}</g>`;
  if (behind === 'sky') return shape(`M0 0H${width}V${height}H0z`, light.sky) + scaled;
  if (behind === 'photo') return scaled;
  // The mask lets 8% of the land through up to 30% of the width, rising to 55% at 65%, so the left
  // side stays pale.
  return `<linearGradient id="fade"><stop offset=".3" stop-color="#fff" stop-opacity=".08"/><stop offset=".65" stop-color="#fff" stop-opacity=".55"/></linearGradient><mask id="soft"><path d="M0 0H${width}V${height}H0z" fill="url(#fade)"/></mask><g mask="url(#soft)">${scaled}</g>`;
}

/** Only the brand's colour, for a card below a banner with the landscape. */
export function drawSkinColor(seed: string, { width, height }: Frame): string {
  // The two digits added to the colour are its opacity, from 40 (a quarter) at the top to 00 at
  // the bottom. This needs colours of six digits.
  const { nearHills } = lightOf(seed);
  return shape(`M0 0H${width}V${height}H0z`, [`${nearHills}40`, `${nearHills}00`]);
}
