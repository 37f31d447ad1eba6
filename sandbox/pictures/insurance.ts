/*
 * Builds two insurance pictures as strings of SVG markup from one fixed table of covers. Both turn
 * the table into rows of a name and a sum, then join background, shield, headings and rows in that
 * order, since later SVG elements paint over earlier ones. Only the background follows the frame's
 * size; texts and shield have fixed coordinates.
 */
import type { Frame } from './index.ts';

const font = 'font-family="PingFang SC, Noto Sans SC, Noto Sans CJK SC, sans-serif"';

/**
 * The text enters the markup as it stands, so angle brackets and ampersands have to be escaped
 * before the call.
 */
const write = (text: string, x: number, y: number, size: number, more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" ${font} ${more}>${text}</text>`;

/**
 * The fill finds its gradient by the id "ground", so a picture should contain this background
 * once.
 */
const ground = ({ width, height }: Frame) =>
  `<linearGradient id="ground" x2=".4" y2="1"><stop stop-color="#0B8F6A"/><stop offset="1" stop-color="#0A4F45"/></linearGradient><rect width="${width}" height="${height}" fill="url(#ground)"/>`;

/**
 * Drawn in a box of 100 units whose top left corner lands on x and y. A size of 140 at x 226
 * therefore centres the shield on 296, where the claim card centres its headings.
 */
const shield = (x: number, y: number, size: number) =>
  `<g transform="translate(${x} ${y})scale(${size / 100})"><path d="M50 4L90 18V50Q88 80 50 97 12 80 10 50V18z" fill="#1FFD91"/><path d="M31 50l14 14 26-28" fill="none" stroke="#0A4F45" stroke-width="10" stroke-linecap="round" stroke-linejoin="round"/></g>`;

const covers = [
  ['意外身故、伤残', '20 万'],
  ['意外医疗', '2 万'],
  ['紧急救援', '5 万'],
] as const;

/** A table of what a campaign's insurance covers. */
export function drawInsurancePlan(_: string, frame: Frame): string {
  const rows = covers.map(([name, sum], index) => {
    // Baselines fall at 250, 312 and 374, with a separator 20 below.
    const y = 250 + index * 62;
    return `${write(name, 54, y, 30, 'fill="#E0F9F2"')}${write(`${sum}元`, 696, y, 32, 'fill="#fff" font-weight="700" text-anchor="end"')}<path d="M54 ${y + 20}H696" stroke="#fff" opacity=".18"/>`;
  });
  return `${ground(frame)}${shield(54, 52, 96)}${write('户外运动意外险', 176, 100, 42, 'fill="#fff" font-weight="800"')}${write('活动期间全程保障，由平台赠送', 176, 142, 24, 'fill="#E0F9F2"')}${rows.join('')}`;
}

/** The top of the card for claiming an insurance. The app writes on its lower third. */
export function drawInsuranceClaim(_: string, frame: Frame): string {
  const rows = covers.map(([name, sum], index) => {
    const y = 424 + index * 66;
    return `${write(name, 60, y, 30, 'fill="#333"')}${write(`${sum}元`, 532, y, 34, 'fill="#067A5C" font-weight="800" text-anchor="end"')}`;
  });
  // White covers the whole card first, then the green ground covers the top 350, so the rows from
  // 424 down stand on white.
  return `<rect width="${frame.width}" height="${frame.height}" fill="#fff"/>${ground({ ...frame, height: 350 })}${shield(226, 46, 140)}${write('运动有风险，我们陪着你', 296, 246, 40, 'fill="#fff" font-weight="800" text-anchor="middle"')}${write('一份送给你的户外运动意外险', 296, 298, 26, 'fill="#E0F9F2" text-anchor="middle"')}${rows.join('')}`;
}
