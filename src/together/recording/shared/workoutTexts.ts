import { padTwoDigits } from '#/widgets/format/numbers';

/** Kilometres: "5.27". */
export const formatDistance = (meters: number): string =>
  meters > 0 ? (meters / 1000).toFixed(2) : '0';

/** "0:25:07" */
export function formatWorkoutDuration(seconds: number): string {
  const minutes = Math.floor(seconds / 60);
  const parts = [minutes % 60, Math.floor(seconds) % 60].map(padTwoDigits);
  return [Math.floor(minutes / 60), ...parts].join(':');
}

/** "00:25:07", as on a clock. */
export const formatWorkoutClock = (seconds: number): string =>
  formatWorkoutDuration(seconds).padStart(8, '0');

const slowestMinutes = 999;

/** Minutes and seconds for a kilometre: "5'07''". */
export function formatPace(meters: number, seconds: number): string {
  if (seconds < 1) return `00'00"`;
  const pace = Math.round(seconds / (meters / 1000));
  const minutes = Math.floor(pace / 60);
  if (!(minutes <= slowestMinutes)) return `${slowestMinutes}'00''`;
  return `${minutes}'${padTwoDigits(pace % 60)}''`;
}
