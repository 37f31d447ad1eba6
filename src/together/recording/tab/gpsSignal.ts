import { goodAccuracy } from '../recorder/filterGpsPoint';

export type GpsSignalLevel = 'unknow' | 'weak' | 'normal' | 'strong';

const strongBelow = 15;

/** By the accuracy of the newest position, in metres. */
export function findGpsSignalLevel(accuracy: number): GpsSignalLevel {
  if (accuracy < 0) return 'unknow';
  if (accuracy < strongBelow) return 'strong';
  return accuracy < goodAccuracy ? 'normal' : 'weak';
}
