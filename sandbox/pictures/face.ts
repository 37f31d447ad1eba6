/*
 * Draws a cartoon face on 200 by 200 units, with every choice taken from one random generator that
 * starts from the seed. The order of the random calls is therefore part of the result: a call
 * added in the middle changes what is picked after it, and with it the existing faces. The parts
 * are stacked from back to front, and their darker tones are mixed from the picked colours.
 */
import { type Random, seededRandom } from '../random.ts';
import { mixColors } from './svg.ts';

const backgrounds = [
  '#BFF3DB',
  '#FFE0B5',
  '#CBE4FF',
  '#FFD0CC',
  '#DFD8FF',
  '#D5EFC0',
  '#FFF0B8',
  '#BFE9EE',
];
const skins = ['#FBD7B8', '#F6C9A2', '#EDB98D', '#DCA074'];
const hairColors = ['#1F1A1C', '#2B2320', '#3A2A24', '#5A3B2A'];
/** No white, since the cards behind the faces are white. */
const clothes = [
  '#1FFD91',
  '#222222',
  '#FF6B57',
  '#FFC83D',
  '#38A6F0',
  '#8C74E8',
  '#F58FB0',
  '#1B7F5C',
];

/**
 * Path data in the coordinates of the face. The colour comes from drawFace, which fills the back a
 * fifth darker than the front.
 */
interface Hair {
  /** Drawn behind the head and above the forehead. */
  back?: string;
  /**
   * Drawn after the eyes and the mouth, so the outline has to leave the face free.
   */
  front: string;
}

/**
 * The outer edge of the hair, from the left temple over the top to the right one. It's left open:
 * each style adds its own hairline back to the left and closes the path. It's 3 units wider than
 * the head on both sides, so no skin shows beside it.
 */
const cap = 'M57 96C51 44 74 30 100 30S149 44 143 96';
const womensHair: readonly Hair[] = [
  {
    back: 'M54 86C48 26 152 26 146 86 150 126 158 150 152 172H48C42 150 50 126 54 86z',
    front: `${cap}L137 94C134 70 118 56 98 51 84 60 68 70 63 94z`,
  },
  {
    back: 'M51 92C46 26 154 26 149 92 152 114 152 128 145 138H55C48 128 48 114 51 92z',
    front: `${cap}L137 92Q137 82 133 77 100 85 67 77 63 82 63 92z`,
  },
  {
    back: 'M134 50C186 50 176 128 158 156 152 128 150 104 132 84z',
    front: `${cap}L137 92C136 72 124 58 108 54 92 64 70 64 63 92z`,
  },
  {
    back: 'M78 26a22 20 0 1 1 44 0 22 20 0 1 1-44 0z',
    front: `${cap}L137 90C132 66 116 56 100 56S68 66 63 90z`,
  },
  {
    back: 'M54 90C44 120 40 150 50 172L66 176 72 110zM146 90C156 120 160 150 150 172L134 176 128 110z',
    front: `${cap}L137 94C132 72 116 58 100 50 84 58 68 72 63 94z`,
  },
];
/**
 * None of these has a back, so that layer stays empty.
 */
const mensHair: readonly Hair[] = [
  {
    front:
      'M59 88C50 46 74 27 104 30 134 30 149 50 141 88L135 86Q135 70 127 62 98 70 74 58 65 70 65 86z',
  },
  {
    front:
      'M59 86C48 54 64 38 72 40 76 26 94 24 100 30 112 20 130 28 131 38 147 42 149 62 141 86L135 84Q134 68 124 60 98 68 74 62 66 70 65 84z',
  },
  { front: 'M61 82C60 44 80 34 100 34S140 44 139 82Q134 58 100 57 66 58 61 82z' },
  {
    front:
      'M58 92C46 40 84 22 116 28 148 34 148 66 142 92L136 88Q138 70 128 60C108 54 88 60 66 80L64 90z',
  },
  {
    front:
      'M60 86C46 78 50 60 58 58 54 44 68 36 76 40 80 26 98 26 104 33 114 24 132 32 131 43 146 44 150 60 142 68 148 78 142 86 138 86Q136 68 124 62 100 68 76 62 66 70 64 86z',
  },
];

/**
 * The dark fill comes from the group around them, so shapes with another fill have to set it
 * themselves. The eyes are 17 units to the left and right of the middle at 100.
 */
const eyes = [
  '<circle cx="83" cy="97" r="4.600"/><circle cx="117" cy="97" r="4.600"/>',
  '<path d="M76 99q7-9 14 0M110 99q7-9 14 0" fill="none" stroke="#2B2320" stroke-width="4" stroke-linecap="round"/>',
  '<ellipse cx="83" cy="97" rx="4.200" ry="5.600"/><ellipse cx="117" cy="97" rx="4.200" ry="5.600"/><circle cx="84.500" cy="95" r="1.600" fill="#fff"/><circle cx="118.500" cy="95" r="1.600" fill="#fff"/>',
];
const mouths = [
  '<path d="M89 118q11 9 22 0" fill="none" stroke="#8C3F38" stroke-width="4" stroke-linecap="round"/>',
  '<path d="M85 115h30q-2 16-15 16t-15-16z" fill="#8C3F38"/><path d="M88 115h24v4H88z" fill="#fff"/>',
  '<path d="M92 119q9 6 18-2" fill="none" stroke="#8C3F38" stroke-width="4" stroke-linecap="round"/>',
];

/** Caps, beanies and head bands: these people are often outside. */
function drawHeadwear(random: Random, color: string): string {
  // The darker tone sets the brim, the bobble and the peak apart from the rest.
  const dark = mixColors(color, '#000000', 0.18);
  return random.pick([
    `<path d="M56 74C54 34 78 24 100 24S146 34 144 74z" fill="${color}"/><rect x="52" y="64" width="96" height="19" rx="9.500" fill="${dark}"/><circle cx="100" cy="22" r="10" fill="${dark}"/>`,
    `<path d="M56 74C54 38 78 27 100 27S146 38 144 74z" fill="${color}"/><path d="M54 72Q100 62 150 72 176 76 178 86 130 78 56 80z" fill="${dark}"/>`,
    `<path d="M57 72Q100 50 143 72L144 84Q100 62 56 84z" fill="${color}"/>`,
  ]);
}

/** Seeds that begin with "f" give women, with "m" men. */
export function drawFace(seed: string): string {
  const random = seededRandom(`face ${seed}`);
  // A seed with "f" or "m" decides without a random call. For other seeds the call comes first and
  // shifts all later choices.
  const isWoman = seed.startsWith('f') || (!seed.startsWith('m') && random.chance(0.5));
  const background = random.pick(backgrounds);
  const skin = random.pick(skins);
  const hairColor = random.pick(hairColors);
  const hair = random.pick(isWoman ? womensHair : mensHair);
  // Taken as one sample, because two separate picks could give the same colour and hide the straps
  // on the shirt.
  const [shirt, accent] = random.sample(clothes, 2) as [string, string];
  const shade = mixColors(skin, '#B5623F', 0.25);
  // The height of the horizon at the left edge. With 130, the hill starts at 130 and ends at 114
  // on the right.
  const hill = random.integer(110, 150);
  const details = [
    `<path d="M84 150q16 18 32 0l6 6q-22 24-44 0z" fill="${mixColors(shirt, '#000000', 0.15)}"/>`,
    `<path d="M62 152l10 48M138 152l-10 48" stroke="${accent}" stroke-width="11"/>`,
    `<path d="M100 160v40" stroke="${accent}" stroke-width="5"/>`,
  ];
  // The lenses are centred within a unit of the eyes, so they fit all the variants above.
  const glasses =
    '<g fill="#fff" fill-opacity=".25" stroke="#2B2320" stroke-width="3.500"><circle cx="82" cy="97" r="14"/><circle cx="118" cy="97" r="14"/><path d="M96 95q4-3 8 0"/></g>';

  // The order is both the stacking and the order of the random calls. The back hair has to come
  // before the shirt and the neck, and the front hair after the skin. Headwear is last: it covers
  // the hair, and its own pick can't change any other part.
  return [
    `<rect width="200" height="200" fill="${background}"/>`,
    `<path d="M0 ${hill}Q40 ${hill - 50} 90 ${hill}T200 ${hill - 16}V200H0z" fill="${mixColors(background, '#2E8A6E', 0.28)}"/>`,
    hair.back ? `<path d="${hair.back}" fill="${mixColors(hairColor, '#000000', 0.2)}"/>` : '',
    `<path d="M22 200C24 164 52 150 84 148h32c32 2 60 16 62 52z" fill="${shirt}"/>`,
    random.pick(details),
    `<path d="M85 124h30v26q-15 14-30 0z" fill="${shade}"/>`,
    `<circle cx="60" cy="99" r="9" fill="${shade}"/><circle cx="140" cy="99" r="9" fill="${shade}"/>`,
    `<path d="M60 84C60 48 140 48 140 84V100C140 128 120 141 100 141S60 128 60 100z" fill="${skin}"/>`,
    `<ellipse cx="73" cy="112" rx="8" ry="5" fill="#FF7B6B" opacity=".32"/><ellipse cx="127" cy="112" rx="8" ry="5" fill="#FF7B6B" opacity=".32"/>`,
    `<g fill="#2B2320">${random.pick(eyes)}</g>`,
    `<path d="M75 85q8-5 15-1M110 84q8-4 15 1" fill="none" stroke="${hairColor}" stroke-width="${isWoman ? 2.6 : 4}" stroke-linecap="round"/>`,
    `<path d="M99 102q-3 7 3 7" fill="none" stroke="${shade}" stroke-width="3" stroke-linecap="round"/>`,
    random.pick(mouths),
    `<path d="${hair.front}" fill="${hairColor}"/>`,
    random.chance(0.25) ? glasses : '',
    random.chance(0.3) ? drawHeadwear(random, accent) : '',
  ].join('');
}
