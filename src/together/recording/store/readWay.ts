import type { TrackPoint } from '#/platform/location/trackPoint';
import type { RecordingEvent } from './localActivity';

/** The sections of a track, divided by pauses. Moves before the start and during a pause are left out. */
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
