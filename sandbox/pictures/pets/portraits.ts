import { line, place } from '../svg.ts';
import { both, drawFigure, type Mood, mark, type Species, solid } from './figure.ts';
import { holdPose, letMove } from './motion.ts';
import { drawPlace } from './places.ts';

/** Leaves space for moving ears and a small hop. */
const stand = (figure: string) => place(5, 13, 0.95, figure);

const shadow = '<ellipse cx="95" cy="251" rx="56" ry="7" fill="#1B2A3A" opacity=".16"/>';

export const portray = (mood: Mood) => (species: Species) =>
  holdPose(mood) + shadow + stand(drawFigure(species, mood));

export const animate = (mood: Mood) => (species: Species) =>
  letMove(mood) + shadow + stand(drawFigure(species, mood, true));

/** A pet that the user hasn't met yet: a dark shape with two eyes. */
export function hide(species: Species): string {
  const { gap, eyes } = species.face;
  const eye = (x: number) =>
    `<ellipse cx="${x}" cy="${eyes}" rx="9" ry="12" fill="#D2FFE8"/><ellipse cx="${x}" cy="${eyes + 1}" rx="4" ry="7" fill="#1B4038"/>`;
  return `<style>.light{display:none}</style><filter id="dark" color-interpolation-filters="sRGB"><feColorMatrix values="0 0 0 0 .17 0 0 0 0 .38 0 0 0 0 .34 0 0 0 1 0"/></filter><g filter="url(#dark)">${drawFigure(species, 'normal')}</g>${eye(95 - gap)}${eye(95 + gap)}`;
}

export const hideWhole = (species: Species) => shadow + stand(hide(species));

/** A sticker with a white edge, so that it stands out from any background. */
export const stick = (species: Species) =>
  `${holdPose('happy')}<filter id="edge" color-interpolation-filters="sRGB"><feGaussianBlur in="SourceAlpha" stdDeviation="3"/><feColorMatrix values="0 0 0 0 1 0 0 0 0 1 0 0 0 0 1 0 0 0 30 -1"/><feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter><g filter="url(#edge)">${place(10, 19, 0.9, drawFigure(species, 'happy'))}</g>`;

const rucksack = `<g color="#14513F" stroke="currentColor" stroke-width="4.5" stroke-linejoin="round" stroke-linecap="round">${[
  both(solid('M44 206C30 206 26 220 28 236 30 246 38 248 44 246z', '#22B988')),
  solid(
    'M40 200Q40 190 50 190H140Q150 190 150 200V240Q150 254 136 254H54Q40 254 40 240z',
    '#2FD69E',
  ),
  solid('M36 188H154Q158 188 158 193T154 199H36Q32 199 32 193T36 188z', '#FFD257'),
  solid(
    'M68 216H122V234Q122 244 112 244H78Q68 244 68 234z',
    '#22B988',
    mark('M66 214H124V223H66z', '#5FEDBD'),
  ),
  line('M95 219V230', '#FFD257', 6),
].join('')}</g>`;

/** A pet that the user carries: it looks out of a rucksack, without its other things. */
export function pack(species: Species): string {
  const lift = Math.max(0, species.face.mouth - 156);
  const figure = drawFigure({ ...species, front: '', ground: '' }, 'happy');
  return holdPose('happy') + stand(place(0, -lift, 1, figure) + rucksack);
}

/** Only the head, for small pictures. */
export const showHead = (draw: (head: Species) => string) => (species: Species) => {
  const [x, y, size] = species.closeUp;
  const head = draw({ ...species, back: '', body: '', front: '', ground: '' });
  return `<svg width="96" height="96" viewBox="${x} ${y} ${size} ${size}">${head}</svg>`;
};

const sparkle = (x: number, y: number, size: number) =>
  place(x, y, size, mark('M0-12Q2-2 12 0 2 2 0 12-2 2-12 0-2-2 0-12z', '#FFFFFF'));

export const posterFrame = { width: 375, height: 500 };

/** The pet in its habitat with a visitor. Pages show the user's other pets over the upper third. */
export const visit = (species: Species, friend: Species, home: string) =>
  [
    holdPose('happy'),
    drawPlace(home),
    `<ellipse cx="78" cy="398" rx="34" ry="5" fill="#1B2A3A" opacity=".18"/>`,
    place(24, 258, 0.56, drawFigure(friend, 'happy')),
    `<ellipse cx="216" cy="435" rx="66" ry="8" fill="#1B2A3A" opacity=".18"/>`,
    place(110, 158, 1.11, drawFigure(species, 'happy')),
    sparkle(60, 214, 1.2) + sparkle(334, 250, 1) + sparkle(96, 180, 0.7) + sparkle(318, 206, 0.6),
  ].join('');
