import { isAmount, noValue } from '../../format/numbers';

/** Returns the distance to a person as text. */
export function describeNearness(metres: number, decimals = 1): string {
  if (!isAmount(metres)) return noValue;
  return metres > 1000 ? `${(metres / 1000).toFixed(decimals)}km` : `${Math.floor(metres)}m`;
}
