import type { TrackPoint } from '#/platform/location/trackPoint';
import type { RecordingEvent } from './localActivity';

/**
 * The way of a workout in stretches that are drawn apart: where somebody went during a pause, or before
 * the start, is no part of it.
 */
export function readWay(events: readonly RecordingEvent[]): TrackPoint[][] {
  const stretches: TrackPoint[][] = [];
  let stretch: TrackPoint[] | undefined;
  for (const event of events) {
    if (event.type === 'changeLocation') {
      stretch?.push(event.point);
    } else if (event.type === 'start' || event.type === 'resume') {
      stretch = [];
      stretches.push(stretch);
    } else {
      stretch = undefined;
    }
  }
  return stretches.filter(({ length }) => length > 0);
}
