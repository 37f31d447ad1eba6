/*
 * Describes a mole that looks out of its mound, as parts for drawFigure. Mound and paws are in
 * ground, so showHead and pack drop them together. There are no ears; the sprout takes the joint
 * named ear instead and sits in hat, so it stays on the small picture of the head.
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
  solid,
  tone,
} from '../figure.ts';

const velvet = '#9A6F5B';
const pink = '#FFB5A8';
const earth = '#C4935F';

/**
 * The claws follow the paw and run past its edge: the middle one ends at 221 + 8 = 229, while the
 * paw ends at 212 + 13 = 225.
 */
const paw = [
  `<ellipse cx="52" cy="212" rx="17" ry="13" fill="${tone(pink)}"/>`,
  ink('M42 218v8M52 221v8M62 218v8', 4.5),
].join('');

export const mudmole: Species = {
  ink: '#4C2E2B',
  iris: '#D99A3E',
  face: { gap: 33, eyes: 106, mouth: 152 },
  closeUp: [18, 9, 154],
  body: [
    solid(
      'M58 150C44 180 42 220 50 250H140C148 220 146 180 132 150z',
      velvet,
      '<ellipse cx="95" cy="206" rx="30" ry="38" fill="#C79C82" stroke="none"/>',
    ),
    ink('M66 160Q80 184 95 186 110 184 124 160', 3.5),
    `<circle cx="95" cy="194" r="13" fill="${tone('#8FE0C2')}"/><circle cx="95" cy="194" r="4" fill="#C79C82" stroke-width="3.500"/>`,
  ].join(''),
  ears: '',
  head: solid(
    roundHead,
    velvet,
    mark(
      'M95 122C120 116 138 134 132 148 122 160 108 161 95 161S68 160 58 148C52 134 70 116 95 122z',
      '#C79C82',
    ),
  ),
  hat: [
    solid(
      'M95 116C112 116 119 124 118 132 116 142 106 145 95 145S74 142 72 132C71 124 78 116 95 116z',
      pink,
    ),
    `${dot(86, 125, 4, '#fff')}`,
    joint(
      'ear',
      95,
      64,
      limb('M95 62C95 52 93 46 95 38', '#8BD05A', 5) +
        both(
          solid('M94 42C76 44 60 34 58 16 78 12 96 24 94 42z', '#9BDD68') +
            line('M84 33C78 30 72 26 68 22', '#D3F5A8', 3),
        ),
    ),
  ].join(''),
  ground: [
    solid(
      'M20 251Q8 251 11 241C17 224 38 219 54 226 70 212 120 212 136 226 152 219 173 224 179 241Q182 251 170 251z',
      earth,
      `${dot(40, 240, 4, '#A87748')}${dot(96, 234, 5, '#A87748')}${dot(150, 238, 4, '#A87748')}${dot(74, 244, 3, '#E0B481')}${dot(122, 243, 3, '#E0B481')}`,
    ),
    both(paw),
  ].join(''),
};
