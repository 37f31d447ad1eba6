/*
 * Describes a heron with night on its wings, as parts for drawFigure. The wings end the body list,
 * so they lie over the white breast, and the beak is in hat, over the head. The close-up is
 * centred at 32 + 77 = 109 instead of 95, since the plumes reach 180 on the right.
 */
import { line } from '../../svg.ts';
import { both, dots, joint, limb, mark, type Species, solid } from '../figure.ts';

const white = '#F7F9FF';
const night = '#6277CF';
const gold = '#FFD766';

/**
 * The circle hangs from the end of the path, so its centre must be 6, its radius, below that end:
 * a path that ends at 174 56 needs 174 62.
 */
const plume = (path: string, x: number, y: number) =>
  `${limb(path, night, 5)}<circle cx="${x}" cy="${y}" r="6" fill="${gold}" stroke-width="4"/>`;

const wing =
  solid(
    'M60 142C36 152 24 186 36 220 45 217 50 211 52 204 62 206 66 200 67 193 78 190 84 168 80 146z',
    night,
    mark('M36 220C45 217 50 211 52 204L40 190 30 204z', '#8FA2EE'),
  ) +
  dots(gold, 2.6, [47, 178], [62, 168]) +
  dots('#fff', 1.9, [54, 190], [44, 198], [66, 182]);

/** It carries the night on its wings, and the moon wherever it goes. */
export const moonheron: Species = {
  ink: '#2C3768',
  iris: '#6E8BF2',
  face: { gap: 29, eyes: 90, mouth: 117 },
  closeUp: [32, 6, 154],
  back: solid('M122 200C144 214 164 212 174 198 160 194 154 186 148 174z', night),
  body: [
    both(`${limb('M80 214V244', '#F7B267', 4)}${limb('M64 247H90', '#F7B267', 4)}`),
    solid('M95 120C134 124 150 168 138 200 128 222 62 222 52 200 40 168 56 124 95 120z', white),
    line('M84 178q5 6 10 0M98 186q5 6 10 0M86 196q5 6 10 0', '#C9D4F5', 3),
    both(joint('wing', 64, 154, wing)),
  ].join(''),
  ears: joint(
    'ear',
    122,
    50,
    plume('M112 46C136 16 166 26 174 56', 174, 62) + plume('M122 54C142 38 156 50 158 76', 158, 82),
  ),
  head: solid(
    'M95 38C130 38 151 60 151 88 151 116 128 134 95 134S39 116 39 88C39 60 60 38 95 38z',
    white,
    mark(
      'M95 38C130 38 151 60 151 88 140 70 118 76 95 62 72 76 50 70 39 88 39 60 60 38 95 38z',
      night,
    ),
  ),
  hat: [
    `<g transform="rotate(-28 95 52)">${mark('M95 42a10 10 0 1 0 10 14 9 9 0 0 1-10-14z', gold)}</g>`,
    dots('#fff', 2, [66, 62], [122, 58], [132, 70]),
    solid(
      'M82 106Q95 95 108 106 107 122 95 142 83 122 82 106z',
      '#FFB84D',
      mark('M95 98L108 106 95 142z', '#F39A2E'),
    ),
  ].join(''),
};
