import { isAmount, noValue } from '#/widgets/format/numbers';

/** The highest difficulty of a route. */
export const maxStars = 5;

/** Cards, the route's page and tracks format a climb differently. */
export type ClimbStyle = 'card' | 'info' | 'track';

interface ClimbRule {
  /** The limit in metres from which a climb is shown in kilometres. */
  kilometresFrom: number;
  metreDecimals: number;
  kilometreDecimals: number;
}

const climbRules: Record<ClimbStyle, ClimbRule> = {
  card: { kilometresFrom: Number.POSITIVE_INFINITY, metreDecimals: 1, kilometreDecimals: 1 },
  info: { kilometresFrom: 1000, metreDecimals: 2, kilometreDecimals: 1 },
  track: { kilometresFrom: 1000, metreDecimals: 2, kilometreDecimals: 2 },
};

export function formatClimb(metres: number, style: ClimbStyle): string {
  if (!isAmount(metres)) return noValue;
  const { kilometresFrom, metreDecimals, kilometreDecimals } = climbRules[style];
  return metres < kilometresFrom
    ? `${metres.toFixed(metreDecimals)}m`
    : `${(metres / 1000).toFixed(kilometreDecimals)}km`;
}

export const formatRouteLength = (metres: number, decimals = 1) =>
  isAmount(metres) ? `${(metres / 1000).toFixed(decimals)}km` : noValue;

export function formatRouteTime(seconds: number | bigint): string {
  const hours = Number(seconds) / 3600;
  return isAmount(hours) ? `${hours.toFixed(1)}h` : noValue;
}
