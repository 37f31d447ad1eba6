import { isAmount, noValue } from '#/widgets/format/numbers';

/** Hours, minutes and seconds, each padded to two characters: " 1: 2: 5". */
export function formatTimeLeft(seconds: number): string {
  if (!isAmount(seconds)) return noValue;
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  return parts.map((part) => String(part).padStart(2)).join(':');
}
