/*
 * Formats a date in local time as a single line with the weekday.
 */
import { padTwoDigits } from '#/widgets/format/numbers';

/** 03月05日 周三 09:05 */
export function formatPickerDateTime(time: Date): string {
  const [month, day, hour, minute] = [
    time.getMonth() + 1,
    time.getDate(),
    time.getHours(),
    time.getMinutes(),
  ].map(padTwoDigits);
  // getDay gives 0 for Sunday, so the weekdays must start with 天.
  return `${month}月${day}日 周${'天一二三四五六'[time.getDay()]} ${hour}:${minute}`;
}
