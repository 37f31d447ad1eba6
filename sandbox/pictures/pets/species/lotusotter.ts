/*
 * Describes an otter that wears a leaf and holds a lotus, as parts for drawFigure. The leaf is in
 * hat and stays when showHead keeps only the head; the lotus is in front and goes there as well as
 * in pack. The tilted leaf group is opened and closed by separate entries of the hat array, so
 * whatever belongs to the leaf must stay between them.
 */
import { line } from '../../svg.ts';
import {
  both,
  dot,
  ink,
  joint,
  limb,
  mark,
  roundHead,
  type Species,
  sittingBody,
  solid,
  tone,
} from '../figure.ts';

const fur = '#B58A7A';
const cream = '#FDEFE2';
const leaf = '#62CBA0';

/**
 * Goes from the outer petals to the middle one and then to the paws, so that the paws seem to hold
 * the flower. They leave together with it when front is emptied.
 */
const lotus = [
  both(
    solid('M94 216C72 216 60 204 58 190 76 188 92 198 94 216z', '#FF9DB8') +
      solid('M94 216C76 208 72 192 76 178 90 184 98 200 94 216z', '#FFB9CC'),
  ),
  solid('M95 217C82 204 84 186 95 174 106 186 108 204 95 217z', '#FFD3DF'),
  both(
    `<ellipse cx="74" cy="216" rx="11" ry="8" fill="${tone(fur)}" transform="rotate(14 74 216)"/>`,
  ),
].join('');

/** It sleeps under its leaf when it rains. */
export const lotusotter: Species = {
  ink: '#4D3742',
  iris: '#3DBBD0',
  face: { gap: 31, eyes: 112, mouth: 141 },
  closeUp: [13, 9, 164],
  back: solid('M118 238C146 250 180 236 184 200 166 194 146 206 130 210z', fur),
  body: sittingBody(fur, cream, '#8F6759'),
  ears: both(
    joint(
      'ear',
      46,
      84,
      solid('M38 98C20 92 22 68 40 66 54 66 60 78 58 90z', fur) +
        mark('M38 90C29 86 30 75 40 74 48 75 50 82 48 88z', '#F4B6A8'),
    ),
  ),
  head: solid(
    roundHead,
    fur,
    mark(
      'M95 126C104 116 134 120 133 140 132 156 112 161 95 161S58 156 57 140C56 120 86 116 95 126z',
      cream,
    ),
  ),
  hat: [
    `<ellipse cx="95" cy="127" rx="9" ry="6.500" fill="currentColor" stroke="none"/>${dot(92, 125, 2, '#fff')}`,
    both(ink('M52 140L32 136M53 148L35 151', 2.6)),
    `<g transform="rotate(-6 95 60)">`,
    solid(
      'M95 76C78 84 62 76 48 78 30 76 18 68 18 58 24 40 58 30 95 30S166 40 172 58C172 68 160 76 142 78 128 76 112 84 95 76z',
      leaf,
    ),
    line(
      'M95 48C74 48 54 54 34 60M95 48C84 54 74 62 66 70M95 48C116 48 136 54 156 60M95 48C106 54 116 62 124 70',
      '#A6EBC8',
      3,
    ),
    limb('M95 46C94 36 98 28 108 24', leaf, 5),
    dot(122, 46, 5, '#E9FFFA'),
    dot(134, 52, 3, '#E9FFFA'),
    '</g>',
  ].join(''),
  front: joint('breath', 95, 250, lotus),
};
