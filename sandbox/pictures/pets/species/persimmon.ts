/*
 * Describes a salamander with a lantern on its tail, as parts for drawFigure. The tail ends at 171
 * 180, right beside the lamp joint at 172 180, so moving one means moving the other. The glow has
 * the class light, which hide in portraits.ts switches off, so that it doesn't shine through the
 * dark shape. The leaves on the head use the ear joint, as ears is empty.
 */
import { circle, line } from '../../svg.ts';
import {
  arms,
  both,
  dots,
  joint,
  limb,
  mark,
  type Species,
  sittingBody,
  solid,
} from '../figure.ts';

const peel = '#FF9C50';
/**
 * Colours the crown on the head and also the bar on top of the lantern, so a change shows in both.
 */
const leaf = '#7DBF62';

/** It hangs from the tail, and burns all winter. */
const lantern = joint(
  'lamp',
  172,
  180,
  [
    circle(171, 202, 25, '#FFE27A', 'class="light" stroke="none" opacity=".45"'),
    solid(
      'M171 187C181 187 187 194 187 202S181 217 171 217 155 210 155 202 161 187 171 187z',
      '#FFC23D',
      mark('M171 190Q163 202 171 215 179 202 171 190z', '#FFF1A8'),
    ),
    line('M171 219V229', '#E8503A', 5),
    line('M164 186H178', leaf, 6),
  ].join(''),
);

/** A salamander that ripens into a persimmon. */
export const persimmon: Species = {
  ink: '#7B301F',
  iris: '#F2643C',
  face: { gap: 32, eyes: 116, mouth: 138 },
  closeUp: [20, 24, 150],
  back: limb('M116 238C148 248 160 232 156 206 152 184 160 170 171 180', peel, 11) + lantern,
  body:
    sittingBody(
      peel,
      '#FFE9BF',
      '#F07B3A',
      line('M76 196H114M74 210H116M78 224H112', '#F8CF95', 3),
    ) + arms(peel, '#F07B3A'),
  ears: '',
  head: solid(
    'M95 66C112 54 164 60 164 110 164 146 132 161 95 161S26 146 26 110C26 60 78 54 95 66z',
    peel,
    dots('#C9502F', 1.8, [91, 127], [99, 127]) +
      dots('#FFBE85', 4, [46, 96], [57, 86], [144, 96], [133, 86]),
  ),
  hat: joint(
    'ear',
    95,
    66,
    [
      limb('M95 60C94 50 97 44 103 38', '#9A6B43', 5),
      both(
        solid('M95 62C82 46 54 46 40 62 54 82 84 82 95 68z', leaf) +
          line('M82 64C72 62 62 62 54 63', '#B5E08E', 3),
      ),
      solid('M95 60C80 68 78 86 95 98 112 86 110 68 95 60z', leaf) +
        line('M95 72V86', '#B5E08E', 3),
    ].join(''),
  ),
};
