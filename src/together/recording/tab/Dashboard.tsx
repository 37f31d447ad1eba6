/*
 * Draws the figures of a workout and the bars of the GPS signal. Both components read stores
 * outside React and reduce them to a small snapshot, so that frequent updates render only when
 * that snapshot changes.
 */
import { type CSSProperties, useSyncExternalStore } from 'react';
import { locationTracker } from '#/platform/location/locationTracker';
import { useValue } from '#/widgets/viewModel/hooks';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';
import styles from './dashboard.module.css';
import { findGpsSignalLevel, type GpsSignalLevel } from './gpsSignal';
import { describeWorkout } from './workoutFigures';

/** The figures of the running workout. Renders once a second at most. */
export function Dashboard({ play }: { play: TogetherPlayViewModel }) {
  const isPaused = useValue(play.status) === 'suspend';
  // While not paused, the snapshot is the whole second: 61,200 and 61,900 ms both give 61, so
  // changes between them don't render. During a pause, a new activity object renders at once.
  const { currentActivity, elapsed } = play;
  // The way up to a pause may count only after it.
  useSyncExternalStore(currentActivity.subscribe, () =>
    isPaused ? currentActivity.getValue() : Math.floor(elapsed.getValue() / 1000),
  );
  const figures = describeWorkout(currentActivity.getValue());
  // Leaves out the first figure and counts separators too: "12:30" and "140" give 5 + 3 = 8.
  const digits = figures.slice(1).reduce((sum, { value }) => sum + value.length, 0);
  return (
    <dl
      className={styles.figures}
      style={{ '--digits': digits } as CSSProperties}
      aria-label="运动数据"
      data-paused={isPaused || undefined}
    >
      {figures.map(({ value, label }) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}

const levels: Record<GpsSignalLevel, { name: string; bars: number }> = {
  unknow: { name: '未知', bars: 0 },
  weak: { name: '弱', bars: 1 },
  normal: { name: '一般', bars: 2 },
  strong: { name: '强', bars: 3 },
};

export function GpsSignalIndicator() {
  // Without a point, the accuracy counts as -1. New points of the same level don't render.
  const level = useSyncExternalStore(
    (listener) => locationTracker.points.listen(listener),
    () => findGpsSignalLevel(locationTracker.newestPoint?.accuracy ?? -1),
  );
  const { name, bars } = levels[level];
  return (
    <div className={styles.signal} role="img" aria-label={`GPS 信号${name}`} data-level={level}>
      GPS
      {[1, 2, 3].map((bar) => (
        <i key={bar} data-lit={bar <= bars || undefined} />
      ))}
    </div>
  );
}
