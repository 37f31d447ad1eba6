/*
 * Turns file sizes, file times and log text into what the log pages show.
 */
import { formatLogTime } from '#/platform/files/fileLogger';
import { isAmount, noValue } from '#/widgets/format/numbers';

const units = ['B', 'KB', 'MB', 'GB', 'TB'];
const unitStep = 1024;

/** 1536 bytes are "1.50 KB". */
export function formatFileSize(bytes: number): string {
  if (!isAmount(bytes)) return noValue;
  let size = bytes;
  let unit = 0;
  // Stops at the last unit, so 1024 ** 5 bytes are divided four times and stay "1024.00 TB".
  for (; size >= unitStep && unit < units.length - 1; unit += 1) size /= unitStep;
  return `${size.toFixed(2)} ${units[unit]}`;
}

/** "03-05 08:30:00 (1.50 KB)" */
export function describeFile({ lastModified, size }: File): string {
  return `${formatLogTime(new Date(lastModified)).slice('2026-'.length)} (${formatFileSize(size)})`;
}

/** Returns the newest line first. */
export function splitIntoLines(text: string): string[] {
  // "\r\n" has to come before "\r", or a Windows line break would count as two.
  const lines = text.split(/\r\n|\n|\r/);
  // Removes one empty end only. An empty text splits into one empty string, so it gives no lines.
  if (lines.at(-1) === '') lines.pop();
  return lines.reverse();
}
