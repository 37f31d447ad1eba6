import { isAmount, noValue } from '../../format/numbers';

/** How far somebody on the map is away. */
export function describeNearness(metres: number, decimals = 1): string {
  if (!isAmount(metres)) return noValue;
  return metres > 1000 ? `${(metres / 1000).toFixed(decimals)}km` : `${Math.floor(metres)}m`;
}
