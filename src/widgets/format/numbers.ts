/** Shown instead of an invalid number or date. */
export const noValue = '--';

/** True for a valid length, duration, size or count: finite and not negative. */
export const isAmount = (value: number): boolean => value >= 0 && value < Number.POSITIVE_INFINITY;

export function padTwoDigits(value: number): string {
  return Number.isNaN(value) ? noValue : String(value).padStart(2, '0');
}

const digits = '零一二三四五六七八九';
const placeUnits = ['', ...'十百千萬十百千億十百千兆十百千京十百千垓'];

/** A number in Chinese words: 12 is 十二, 1010 is 一千零一十. */
export function toChineseNumeral(value: number): string {
  if (!Number.isFinite(value)) return noValue;
  if (value === 0) return '零';
  if (value < 0) return `負${toChineseNumeral(-value)}`;

  const figures = String(value);
  return [...figures]
    .map((figure, i) => `${digits[Number(figure)]}${placeUnits[figures.length - 1 - i]}`)
    .join('')
    .replace(/零[十百千]/g, '零')
    .replace(/([萬億兆京垓])[零萬億兆京垓]+[萬億兆京垓]/g, '$1零')
    .replace(/([十百千])零+([萬億兆京垓])/g, '$1$2零')
    .replace(/零+/g, '零')
    .replace(/零$/, '')
    .replace(/^一十/, '十');
}
