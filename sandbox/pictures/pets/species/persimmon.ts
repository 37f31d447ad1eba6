import { line } from '../../svg.ts';
import { both, dot, joint, limb, mark, type Species, sittingBody, solid } from '../figure.ts';

const peel = '#FF9C50';
const calyx = '#7DBF62';

const flame = joint(
  'flame',
  162,
  204,
  solid(
    'M162 208C142 204 140 186 150 174 150 162 158 156 164 144 168 156 184 166 184 186 184 200 174 208 162 208z',
    '#FF6A45',
  ) +
    mark(
      'M163 204C152 202 150 190 158 182 158 176 162 172 165 167 168 174 176 180 175 190 174 200 170 204 163 204z',
      '#FFE070',
    ),
);

export const persimmon: Species = {
  ink: '#7B301F',
  iris: '#F2643C',
  face: { gap: 32, eyes: 116, mouth: 138 },
  closeUp: [12, 18, 166],
  back: limb('M116 238C146 246 166 230 162 204', peel, 14) + flame,
  body: sittingBody(
    peel,
    '#FFE9BF',
    '#F07B3A',
    line('M76 196H114M74 210H116M78 224H112', '#F8CF95', 3),
  ),
  ears: '',
  head: solid(
    'M95 66C112 54 164 60 164 110 164 146 132 161 95 161S26 146 26 110C26 60 78 54 95 66z',
    peel,
    dot(95, 128, 2, '#C9502F') +
      dot(46, 96, 4, '#FFB877') +
      dot(56, 86, 3, '#FFB877') +
      dot(144, 96, 4, '#FFB877') +
      dot(134, 86, 3, '#FFB877'),
  ),
  hat: joint(
    'ear',
    95,
    66,
    [
      limb('M95 60C94 50 97 44 103 38', '#9A6B43', 5),
      both(
        solid('M95 62C82 46 54 46 40 62 54 82 84 82 95 68z', calyx) +
          line('M82 64C72 62 62 62 54 63', '#B5E08E', 3),
      ),
      solid('M95 60C80 68 78 86 95 98 112 86 110 68 95 60z', calyx) +
        line('M95 72V86', '#B5E08E', 3),
    ].join(''),
  ),
};
