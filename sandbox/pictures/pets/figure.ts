import { circle, line } from '../svg.ts';

/** Pets are 190 wide and 260 high, and stand on the ground at 250. */
export const petFrame = { width: 190, height: 260 };

export type Mood = 'normal' | 'sad' | 'happy';

export interface Species {
  /** The colour of the outline, the eyes and the nose. */
  ink: string;
  iris: string;
  /** Half the space between the eyes, their height, and that of the mouth. */
  face: { gap: number; eyes: number; mouth: number };
  /** The square that contains only the head: left edge, upper edge and size. */
  closeUp: [number, number, number];
  /** A tail or another thing that hangs behind the body. */
  back?: string;
  body: string;
  /** Everything that nods: the ears and all parts over the face. */
  ears: string;
  head: string;
  hat?: string;
  /** An object in the pet's paws. */
  front?: string;
  /** An object in front of the pet. It doesn't move when the pet hops. */
  ground?: string;
}

/** A fill with light from the upper left and a soft shadow along the lower edge. Needs `defineTones`. */
export const tone = (color: string) => `url(#t${color.slice(1)})`;

/** A shape with an outline. `marks` are painted onto it and may reach its edge. */
export const solid = (path: string, color: string, marks = '') =>
  marks
    ? `<path d="${path}" fill="${tone(color)}" stroke="none"/>${marks}<path d="${path}" fill="none"/>`
    : `<path d="${path}" fill="${tone(color)}"/>`;

export const mark = (path: string, color: string, more = '') =>
  `<path d="${path}" fill="${color}" stroke="none" ${more}/>`;

export const dot = (x: number, y: number, radius: number, color: string) =>
  circle(x, y, radius, color, 'stroke="none"');

export const dots = (color: string, radius: number, ...places: [number, number][]) =>
  places.map(([x, y]) => dot(x, y, radius, color)).join('');

export const ink = (path: string, width = 4) => line(path, 'currentColor', width);

/** A line that is thick enough to have its own outline. */
export const limb = (path: string, color: string, width: number) =>
  ink(path, width + 8) + line(path, color, width);

export const both = (drawing: string) =>
  `${drawing}<g transform="matrix(-1 0 0 1 190 0)">${drawing}</g>`;

/** A part that rotates around a point. `motion.ts` has its animations. */
export const joint = (name: string, x: number, y: number, drawing: string) =>
  `<g class="${name}" style="transform-origin:${x}px ${y}px">${drawing}</g>`;

export const roundHead =
  'M95 58C134 58 159 82 159 115 159 147 130 161 95 161S31 147 31 115C31 82 56 58 95 58z';

/** The sitting body that most pets share. */
export const sittingBody = (coat: string, belly: string, feet: string, marks = '') =>
  solid(
    'M66 150C50 178 44 214 53 238Q58 250 74 250H116Q132 250 137 238C146 214 140 178 124 150z',
    coat,
    `<ellipse cx="95" cy="206" rx="27" ry="35" fill="${belly}" stroke="none"/>${marks}`,
  ) + both(`<ellipse cx="71" cy="244" rx="18" ry="10" fill="${tone(feet)}"/>`);

/** The arms rise when the pet is happy. */
export const arms = (color: string, paws = color) =>
  both(
    joint(
      'arm',
      66,
      172,
      solid(
        'M60 173C47 184 41 203 49 213 59 223 75 211 79 191 82 174 72 163 60 173z',
        color,
        paws === color
          ? ''
          : mark('M43 198Q59 192 77 202C72 212 59 222 49 213 45 209 43 204 43 198z', paws),
      ),
    ),
  );

const openEye = (iris: string) =>
  `<ellipse rx="10.500" ry="13" fill="currentColor"/><ellipse cy="5.500" rx="7.500" ry="6" fill="${iris}"/><ellipse cy="-1" rx="5.500" ry="7" fill="currentColor"/><circle cx="-3.500" cy="-5.500" r="4.200" fill="#fff"/><circle cx="4" cy="5" r="2" fill="#fff"/>`;
const laughingEye = ink('M-10 4Q0-13 10 4', 5);
const browOfWorry = ink('M-11-15Q-3-20 7-22', 3.5);

const mouths: Record<Mood, string> = {
  normal: ink('M-9-2Q-5 5 0 0 5 5 9-2', 3.6),
  sad: ink('M-8 5Q0-5 8 5', 3.6),
  happy:
    '<path d="M-12-2Q0 2 12-2 12 15 0 15T-12-2z" fill="#8C2F3C" stroke-width="3.600"/><path d="M-6 10q6-6 12 0-2 4-6 4t-6-4z" fill="#FF8E8E" stroke="none"/>',
};

const tear = joint('tear', 0, 0, mark('M0 0C6 8 7 12 4 15 1 18-4 17-6 13-7 9-3 6 0 0z', '#8FDBFF'));

function drawFace({ face, iris }: Species, mood: Mood, isMoving: boolean): string {
  const at = (x: number, y: number, drawing: string) =>
    `<g transform="translate(${x} ${y})">${drawing}</g>`;
  const { gap, eyes, mouth } = face;
  const pair = (drawing: string) => at(95 - gap, eyes, drawing) + at(95 + gap, eyes, drawing);
  const isHappy = mood === 'happy';
  const cheek = '<ellipse rx="10" ry="6" fill="#FF6F61" opacity=".4"/>';
  return [
    `<g stroke="none">${at(84 - gap, eyes + 19, cheek)}${at(106 + gap, eyes + 19, cheek)}</g>`,
    isHappy ? joint('laugh', 95, eyes, pair(laughingEye)) : '',
    !isHappy || isMoving
      ? `<g stroke="none">${joint('eyes', 95, eyes, pair(openEye(iris)))}</g>`
      : '',
    mood === 'sad' ? both(at(95 - gap, eyes, browOfWorry)) + at(84 - gap, eyes + 14, tear) : '',
    at(95, mouth, mouths[mood]),
  ].join('');
}

/** The whole pet without its colours, which `finish` defines. */
export function drawFigure(species: Species, mood: Mood, isMoving = false): string {
  const { ink: color, back = '', body, ears, head, hat = '', front = '', ground = '' } = species;
  const face = drawFace(species, mood, isMoving);
  const figure = [
    joint('tail', 126, 236, back),
    joint('breath', 95, 250, body),
    joint('head', 95, 156, ears + head + face + hat),
    front,
  ].join('');
  return `<g color="${color}" stroke="currentColor" stroke-width="4.500" stroke-linejoin="round" stroke-linecap="round">${joint('hop', 95, 250, figure)}${ground}</g>`;
}
