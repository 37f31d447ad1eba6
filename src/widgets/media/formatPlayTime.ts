/*
 * Formats seconds as minutes and seconds; minutes run past 59, so 3661 gives "61:01".
 */
import { isAmount, noValue, padTwoDigits } from '../format/numbers';

/** 75 seconds are "01:15". */
export function formatPlayTime(seconds: number): string {
  if (!isAmount(seconds)) return noValue;
  const whole = Math.floor(seconds);
  const parts = [Math.floor(whole / 60), whole % 60];
  return parts.map(padTwoDigits).join(':');
}
