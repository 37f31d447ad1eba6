/*
 * Draws a table that compares two editions of clubs. Its numbers and ticks come mostly from
 * postLimits, so a changed limit also changes the picture. The seed is ignored, and the height of
 * the panel follows from the number of rights.
 */
import { postLimits } from '../world/subscriptions.ts';
import type { Frame } from './index.ts';

const font = 'font-family="PingFang SC, Noto Sans SC, Noto Sans CJK SC, sans-serif"';

/**
 * The text goes into the markup as it is, so it must not contain "<" or "&". `more` takes finished
 * attributes.
 */
const write = (text: string, x: number, y: number, size: number, more: string) =>
  `<text x="${x}" y="${y}" font-size="${size}" ${font} ${more}>${text}</text>`;

const { basic, professional } = postLimits;

/** The features of both editions. */
const rights: [name: string, basic: string | boolean, professional: string | boolean][] = [
  ['每组人数', `${basic.participantsLimit}人`, `${professional.participantsLimit}人`],
  ['报名分组', `${basic.groupLimit}个`, `${professional.groupLimit}个`],
  ['报名截止时间', basic.setJoinDeadLine, professional.setJoinDeadLine],
  ['定时报名', basic.setJoinStartTime, professional.setJoinStartTime],
  ['报名范围', basic.setJoinMemberRangeLimit, professional.setJoinMemberRangeLimit],
  ['候补排队', basic.setOverbook, professional.setOverbook],
  ['每人限购', basic.setJoinLimit, professional.setJoinLimit],
  ['自定义退款政策', basic.setRefundRule, professional.setRefundRule],
  ['问卷收集', basic.setQuestionnaire, professional.setQuestionnaire],
  ['绿金标识', false, true],
];

/**
 * The middles of the columns. The highlight behind the second one starts at 522 and is 180 wide,
 * so it has to move along with 612.
 */
const [basicColumn, professionalColumn] = [430, 612];
const rowHeight = 92;
/**
 * With ten rights, the panel ends at 420 + 130 + 10 * 92 = 1470. An eleventh would take it to
 * 1562, below the 1540 of the frame.
 */
const tableTop = 420;

function drawRight(right: string | boolean, x: number, y: number, color: string): string {
  if (typeof right === 'string') {
    return write(right, x, y + 11, 30, `fill="${color}" font-weight="700" text-anchor="middle"`);
  }
  // Both shapes are centred on x and y: the tick reaches 10 up and down, the dash 10 to each side.
  // Text needs the 11 units above to look centred, since its y is the baseline.
  const shape = right ? 'm-14 0l10 10 18-20' : 'm-10 0h20';
  return `<path d="M${x} ${y}${shape}" fill="none" stroke="${color}" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/>`;
}

/** The basic and the professional edition of clubs, side by side. */
export function drawEditions(_: string, { width, height }: Frame): string {
  const rows = rights.map(([name, inBasic, inProfessional], index) => {
    // The middle of the row, 550 for the first one. The dividing line is half a row below.
    const y = tableTop + 130 + index * rowHeight;
    return `${write(name, 62, y + 11, 30, 'fill="#fff"')}${drawRight(inBasic, basicColumn, y, '#8FA39B')}${drawRight(inProfessional, professionalColumn, y, '#1FFD91')}<path d="M62 ${y + rowHeight / 2}H688" stroke="#fff" opacity=".08"/>`;
  });
  const tableHeight = 130 + rights.length * rowHeight;
  return `<linearGradient id="night" x2="0" y2="1"><stop stop-color="#14332A"/><stop offset=".5" stop-color="#111"/></linearGradient>
    <linearGradient id="gold" x2="1" y2="1"><stop stop-color="#1FFD91"/><stop offset="1" stop-color="#FFE60F"/></linearGradient>
    <rect width="${width}" height="${height}" fill="url(#night)"/>
    <path fill="#1FFD91" fill-opacity=".1" d="M0 400l150-150 90 80 110-120 120 130 100-80 180 140v120H0z"/>
    ${write('权益对比', 62, 220, 64, 'fill="url(#gold)" font-weight="900"')}
    ${write('把活动办大，把琐事交给工具', 62, 276, 30, 'fill="#fff" opacity=".8"')}
    <rect x="32" y="${tableTop - 40}" width="686" height="${tableHeight + 40}" rx="32" fill="#222"/>
    <rect x="522" y="${tableTop - 40}" width="180" height="${tableHeight + 24}" rx="28" fill="#1FFD91" fill-opacity=".1"/>
    ${write('基础版', basicColumn, tableTop + 40, 32, 'fill="#8FA39B" font-weight="700" text-anchor="middle"')}
    ${write('专业版', professionalColumn, tableTop + 40, 34, 'fill="url(#gold)" font-weight="900" text-anchor="middle"')}
    ${rows.join('')}`;
}
