/*
 * Paints the scenery behind each pet as SVG layers from back to front: sky, distant land, objects,
 * then the nearer land and whatever the pet stands on. Each place is a function that returns its
 * layers as a list, and drawPlace joins them. The helpers sky, ground and sun cover the shapes
 * that places share, and smaller objects come from the scenery module. A ground fills everything
 * below its edge, so moving it within a list changes which objects it hides.
 */
import { repeat } from '../land.ts';
import { circle, glow, line, mixColors, shape } from '../svg.ts';
import * as scenery from './scenery.ts';

const { bamboo, bush, faint, lotusFlower, lotusLeaf, oval, pebble, stoneLantern, trunk, tuft } =
  scenery;

/**
 * The habitat of a pet. The pet stands in the middle with its feet at 408. Titles cover the upper part, and the lowest
 * part is visible only while a page makes space for it.
 */
export const placeFrame = { width: 375, height: 580 };

/**
 * Ends at 340, so a place whose first ground begins lower would show a bare strip.
 */
const sky = (...colors: string[]) => shape('M0 0H375V340H0z', colors);
/**
 * The edge begins with its height at the left, continues with path commands and must end at x 385.
 * "290H385" gives a flat horizon. The area extends 10 beyond the frame at the left, right and
 * bottom.
 */
const ground = (edge: string, ...colors: string[]) => shape(`M-10 ${edge}V590H-10z`, colors);
/**
 * The shine is four times as large as the disc and is painted first, so the disc keeps a clear
 * edge.
 */
const sun = (x: number, y: number, size: number, color: string, shine: string) =>
  glow(x, y, size * 4, shine, 0.95) + circle(x, y, size, color);

/**
 * The keys are the pets' names from index.ts. As functions, the places do their work only when one
 * is requested.
 */
const places: Record<string, () => string[]> = {
  mossdeer: () => [
    sky('#9FE3C8', '#D9F6CF', '#F6FBD8'),
    faint(
      0.5,
      repeat(9, (index) => {
        // The widths repeat as 12, 17 and 22, so the distant trunks don't look uniform.
        const width = 12 + (index % 3) * 5;
        return shape(`M${index * 46 - 6} 0h${width}v400h-${width}z`, '#6FC09B');
      }),
    ),
    faint(0.4, shape('M190-20L60 420H130L230-20zM250-20L230 420H300L300-20z', '#FFFFFF')),
    ground('330Q90 296 190 330T385 318', '#7CCB8E', '#3B9460'),
    trunk(34, 52, '#8A6246'),
    trunk(346, 62, '#7A553D'),
    shape('M4 90q22-14 58 4l-4 16Q30 96 8 112zM314 150q30-16 64 0v20q-34-18-62 0z', '#86CF6E'),
    bush(14, 372, 1, '#3B9460') + bush(360, 366, 1.2, '#3B9460'),
    ground('392Q180 352 385 388', '#63BE76', '#1F6B4A'),
    oval(188, 410, 118, 20, '#93DB85'),
    tuft(60, 424, 1, '#3B9460') + tuft(322, 430, 1.2, '#3B9460') + tuft(96, 448, 0.8, '#77CF7C'),
    scenery.mushroom(290, 402, 1) + scenery.mushroom(312, 408, 0.7),
  ],
  // The grounds start at 312, 336, 360 and 394, each covering the lower part of the one before.
  // The pagoda comes between the second and third, so the third hides whatever reaches below its
  // edge.
  kitefox: () => [
    sky('#6FC3F3', '#BDE9FB', '#FFF6E0'),
    scenery.cloud(70, 190, 1.1) + scenery.cloud(310, 120, 0.8) + scenery.cloud(262, 232, 0.6),
    scenery.kite(74, 108, 0.6),
    ground('312Q60 286 130 300T260 290 385 306', '#A9DDF0', '#7FC6E0'),
    ground('336Q70 318 150 332T300 322 385 336', '#A5DDC0', '#6DBE97'),
    scenery.pagoda(318, 322, 1.1),
    ground('360Q40 330 96 352T230 352 385 342', '#E8A184', '#B8604F'),
    pebble(40, 372, 1.9, '#B8604F') + pebble(338, 378, 2.2, '#B8604F'),
    ground('394Q180 364 385 392', '#F6B99A', '#C9705A'),
    oval(188, 410, 118, 19, '#FFD9BE'),
    tuft(70, 416, 0.9, '#7DBF62') + tuft(306, 418, 1, '#7DBF62') + tuft(330, 424, 0.7, '#9BD17A'),
  ],
  teapuff: () => [
    sky('#A8E6DA', '#E3F7DC', '#FFF8D6'),
    sun(286, 150, 26, '#FFF8D6', '#FFF3B0'),
    ground('290Q70 220 150 270T300 230 385 280', '#B9E5C0', '#93D0A0'),
    scenery.farmhouse(44, 298, 0.9) + scenery.farmhouse(96, 300, 0.62),
    repeat(5, (row) => {
      // The terraces begin at 312, 334, 356, 378 and 400. Each leaves a strip of about 22 of the
      // previous one visible, and the line at 11 below the edge runs through the middle of that
      // strip.
      const y = 312 + row * 22;
      // Mixes from 0 to 0.8, so the terraces darken towards the viewer.
      const color = mixColors('#9ADB83', '#3F9A55', row / 5);
      return (
        ground(
          `${y}Q90 ${y - 26} 190 ${y - 4}T385 ${y - 18}`,
          mixColors(color, '#FFFFFF', 0.25),
          color,
        ) + faint(0.3, line(`M-10 ${y + 11}Q90 ${y - 15} 190 ${y + 7}T385 ${y - 7}`, '#226B3E', 4))
      );
    }),
    ground('396Q180 368 385 394', '#A6DE7F', '#3F8F4C'),
    oval(188, 410, 118, 19, '#D3F2A0'),
    bush(30, 424, 0.9, '#3F9A55') + bush(348, 420, 1, '#3F9A55'),
  ],
  // The first three light strokes on the water are centred below the sun at x 120 and must move
  // with it. The fruits at 250 95, 284 125 and 344 175 hang at the ends of the branches, so they
  // depend on the branch path in the same way.
  persimmon: () => [
    sky('#FF9E80', '#FFC998', '#FFF1C4'),
    sun(120, 262, 34, '#FFF6CF', '#FFF3B0'),
    ground('300Q80 276 180 296T385 286', '#E8A07A', '#D98A66'),
    shape('M-10 312H385V420H-10z', ['#FFD49A', '#F2A777']),
    faint(
      0.7,
      line('M70 326H170M84 340H156M96 354H146M210 330H250M270 350H330M20 360H52', '#FFF3CF', 4),
    ),
    scenery.boat(322, 338, 0.8),
    tuft(24, 350, 1.4, '#B8733F') + tuft(52, 356, 1, '#D08F4E') + tuft(360, 362, 1.2, '#B8733F'),
    line(
      'M385 60C330 70 300 96 250 92M330 74C318 100 300 116 282 122M385 130C362 134 350 150 344 172',
      '#7A4636',
      9,
    ),
    scenery.ripeFruit(250, 95, 1) + scenery.ripeFruit(306, 83, 1) + scenery.ripeFruit(284, 125, 1),
    scenery.ripeFruit(362, 139, 1) + scenery.ripeFruit(344, 175, 1),
    ground('396Q180 366 385 394', '#F0B04F', '#A35F24'),
    oval(188, 410, 118, 19, '#FFD682'),
    shape(
      'M66 426q10-12 22-4-8 12-22 4zM300 424q12-10 22 0-12 10-22 0zM262 442q10-10 20-2-8 10-20 2z',
      '#E8603A',
    ),
  ],
  // The pet stands on the large leaf at 188 412, which takes the place of the oval used elsewhere.
  // Both flowers sit 12 above the centre of their leaf, so a leaf and its flower move together.
  lotusotter: () => [
    sky('#8FE3E6', '#CDF5EA', '#F3FCE3'),
    scenery.cloud(300, 190, 0.9),
    ground('282Q70 252 150 274T300 256 385 274', '#A6E0C6', '#7FCBAE'),
    scenery.pavilion(58, 290, 1),
    ground('290H385', '#8FE0D8', '#1F8488'),
    faint(0.6, line('M40 306H110M200 312H270M300 330H350M20 338H60', '#FFFFFF', 3)),
    lotusLeaf(320, 334, 0.8, '#4DB98A') + lotusLeaf(36, 352, 1, '#4DB98A'),
    lotusLeaf(252, 322, 0.45, '#6BCBA0'),
    lotusFlower(330, 322, 1) + lotusFlower(48, 340, 0.8),
    lotusLeaf(352, 386, 1.1, '#3FA97C') + lotusLeaf(8, 402, 1, '#3FA97C'),
    lotusLeaf(188, 412, 2.1, '#62CBA0'),
    lotusLeaf(60, 470, 1.2, '#2F9470') + lotusLeaf(330, 466, 1.3, '#2F9470'),
  ],
  // The three thin, pale stems come before the thicker ones to suggest depth. A flat stone between
  // 386 and 454 carries the pet, and the oval at 408 is its lighter top.
  boulder: () => [
    sky('#A9C4F0', '#DDE9F8', '#FFF4E4'),
    ground('250Q50 160 110 220 170 120 240 210 300 150 385 230', '#C3D3EE', '#E3ECF6'),
    ground('300Q80 230 150 280T290 250 385 290', '#A3CFC0', '#CFE8DC'),
    faint(0.55, [92, 128, 284].map((x) => bamboo(x, 9, '#9CCF9A')).join('')),
    bamboo(20, 17, '#63B56B') + bamboo(56, 14, '#7CC67A'),
    bamboo(326, 14, '#7CC67A') + bamboo(362, 18, '#63B56B'),
    ground('384Q180 350 385 380', '#9FC58A', '#3F7350'),
    pebble(40, 404, 2.2, '#8D93B8') + pebble(344, 402, 2.4, '#8D93B8'),
    shape('M70 404Q84 386 188 386T306 404Q314 430 296 438 188 454 80 438 62 430 70 404z', [
      '#B3B9D6',
      '#7D84AD',
    ]),
    oval(188, 408, 112, 17, '#CFD5EA'),
    tuft(64, 436, 1, '#4C8A57') + tuft(318, 440, 1.1, '#4C8A57'),
  ],
  // The fields start 20 apart, from 314 to 374, and alternate: even rows are green, odd rows
  // yellow. The rings have no fill and take their stroke from the group around them.
  mudmole: () => [
    sky('#FFD48A', '#FFEDB9', '#FFFBE6'),
    sun(270, 190, 30, '#FFFFFF', '#FFFBE0'),
    ground('296Q90 262 190 286T385 276', '#D9D78A', '#B9C870'),
    scenery.hut(46, 304, 1) + scenery.hut(104, 300, 0.65),
    repeat(4, (row) =>
      ground(
        `${314 + row * 20}Q100 ${298 + row * 20} 200 ${312 + row * 20}T385 ${304 + row * 20}`,
        ...(row % 2 ? ['#F2C94F', '#E3B23C'] : ['#A9CF62', '#8DBB50']),
      ),
    ),
    tuft(30, 384, 1.2, '#D9A02F') + tuft(352, 380, 1.3, '#D9A02F') + tuft(320, 386, 0.9, '#E8B94A'),
    ground('396Q180 374 385 394', '#C4935F', '#6B4430'),
    oval(188, 409, 122, 18, '#DDB17D'),
    // Things in the earth: rings of jade, shards of a jar
    `<g stroke="#8FE0C2" stroke-width="7">${circle(60, 446, 11, 'none')}${circle(322, 452, 9, 'none')}</g>`,
    shape('M250 440h24l-4 22h-16zM120 450q12-8 24 0t-12 10-12-10z', '#E8C79A'),
  ],
  // The remainders scatter the stars without a random generator, so they stay the same in every
  // drawing: star 5 is at 40 235. Every fourth star is larger. They come before the moon, which
  // covers those behind it. The strokes on the water are centred on the moon's x of 270 and have
  // to move with it, as do its two spots.
  moonheron: () => [
    sky('#17234F', '#33468C', '#8A8FD0'),
    repeat(26, (index) =>
      circle((index * 83) % 375, (index * 47) % 250, index % 4 === 0 ? 1.8 : 1, '#fff'),
    ),
    sun(270, 176, 42, '#FFF6D2', '#FFF3C4'),
    faint(0.3, circle(258, 166, 8, '#E8CF8A') + circle(282, 190, 6, '#E8CF8A')),
    ground('300Q70 262 150 290T300 270 385 292', '#3D4F95', '#2E3D7D'),
    ground('304H385', '#5565B5', '#141F4A'),
    faint(0.75, line('M236 316H304M246 330H294M228 344H312M252 358H288M240 374H300', '#FFF0BF', 4)),
    stoneLantern(112, 322, 0.5) + stoneLantern(52, 356, 1) + stoneLantern(330, 344, 0.85),
    shape('M64 408Q100 384 188 386T312 408Q330 432 300 440 188 454 76 440 46 432 64 408z', [
      '#6E7CC4',
      '#33427F',
    ]),
    oval(188, 408, 112, 16, '#93A2E0'),
    tuft(88, 414, 0.8, '#3FA58C') + tuft(298, 414, 0.9, '#3FA58C'),
    lotusLeaf(40, 456, 0.9, '#2F7F80') + lotusLeaf(340, 462, 1, '#2F7F80'),
  ],
};

/**
 * A name without a place gives an empty string, so the picture stays blank instead of failing.
 */
export const drawPlace = (species: string): string => places[species]?.().join('') ?? '';
