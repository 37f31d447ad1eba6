export type GpsSignalLevel = 'unknow' | 'weak' | 'normal' | 'strong';

const strongBelow = 15;
const normalBelow = 30;

/** By the accuracy of the newest position, in metres. */
export function findGpsSignalLevel(accuracy: number): GpsSignalLevel {
  if (accuracy < 0) return 'unknow';
  if (accuracy < strongBelow) return 'strong';
  return accuracy < normalBelow ? 'normal' : 'weak';
}
