import type { ActivitySummary } from '#/proto/gen/together_pb';
import { isAmount, noValue, padTwoDigits } from '#/widgets/format/numbers';

export const formatFigure = (amount: number, decimals = 0): string =>
  isAmount(amount) ? amount.toFixed(decimals) : noValue;

/** "5.27" */
export const toKilometres = (meters: number): string => formatFigure(meters / 1000, 2);

/** Writes 0 without decimals. */
export const formatDistance = (meters: number): string =>
  meters === 0 ? '0' : toKilometres(meters);

/** "0:25:07" */
export function formatWorkoutDuration(seconds: number): string {
  if (!isAmount(seconds)) return noValue;
  const minutes = Math.floor(seconds / 60);
  const parts = [minutes % 60, Math.floor(seconds) % 60].map(padTwoDigits);
  return [Math.floor(minutes / 60), ...parts].join(':');
}

/** "00:25:07" */
export const formatWorkoutClock = (seconds: number): string =>
  isAmount(seconds) ? formatWorkoutDuration(seconds).padStart(8, '0') : noValue;

const slowestMinutes = 999;

/** Minutes and seconds per kilometre: "5'07''". */
export function formatPace(meters: number, seconds: number): string {
  if (!isAmount(meters) || !isAmount(seconds)) return noValue;
  if (seconds < 1 || meters <= 0) return `00'00"`;
  const pace = Math.round(seconds / (meters / 1000));
  const minutes = Math.floor(pace / 60);
  if (minutes > slowestMinutes) return `${slowestMinutes}'00''`;
  return `${minutes}'${padTwoDigits(pace % 60)}''`;
}

/** A short text for a speed in metres per second, for markers on the map. */
export function speedLabel(speed: number): string {
  if (!isAmount(speed)) return noValue;
  const kmh = speed * 3.6;
  if (kmh === 0) return '0km/h';
  return `${kmh.toFixed(kmh < 1 ? 2 : 0)}km/h`;
}

export interface SummaryFigure {
  name: '步数' | '配速' | '运动时长' | '消耗千卡';
  value: string;
}

/** The figures of a finished workout, or a share of them during the replay. */
export function listFigures(summary: ActivitySummary | undefined, share = 1): SummaryFigure[] {
  const { totalDistanceMeters = 0, totalStepCount = 0, totalWorkKilojoules = 0 } = summary ?? {};
  const seconds = Number(summary?.duration?.seconds ?? 0);
  return [
    totalStepCount > 0
      ? { name: '步数', value: formatFigure(share * totalStepCount) }
      : { name: '配速', value: formatPace(totalDistanceMeters, seconds) },
    { name: '运动时长', value: formatWorkoutClock(share * seconds) },
    // Despite its name, the field has thousandths of a kilocalorie.
    { name: '消耗千卡', value: formatFigure(Math.trunc((share * totalWorkKilojoules) / 1000)) },
  ];
}
