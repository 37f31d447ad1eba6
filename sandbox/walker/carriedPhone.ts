import { gcj02ToWgs84 } from '#/platform/location/datum';
import { makeWalk, type WalkPlan } from './madeWalk.ts';

/** The data that `carryPhone` of `sandbox/pages/files/walker.js` plays in a browser. */
export function carriedPhone(plan: WalkPlan & { startedAt: number }) {
  const { seconds, readAt } = makeWalk(plan);
  return {
    startedAt: plan.startedAt,
    /** One for each second. The last one repeats after the arrival. */
    readings: Array.from({ length: Math.ceil(seconds) + 1 }, (_, second) => {
      const reading = readAt(second);
      if (!reading) return null;
      const { latitude, longitude } = gcj02ToWgs84(reading);
      const { elevationMeter: altitude, speed, bearing: heading, accuracy, steps } = reading;
      return { latitude, longitude, altitude, speed, heading, accuracy, steps };
    }),
  };
}
