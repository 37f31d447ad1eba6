/*
 * Renders a compact summary of a workout from its backend message, and leaves out the map if the
 * summary has no image address. Missing figures count as zero, so a workout without a summary
 * shows 0 and 0:00:00.
 */
import type { Activity } from '#/proto/gen/together_pb';
import { AppImage } from '#/widgets/image/AppImage';
import styles from './workoutCard.module.css';
import { formatDistance, formatPace, formatWorkoutDuration } from './workoutTexts';

/** Distance, duration and pace beside a small map of the track. */
export function WorkoutCard({ workout: { summary } }: { workout: Activity }) {
  const meters = summary?.totalDistanceMeters ?? 0;
  // Protobuf delivers 64-bit seconds as a bigint, which the formatters can't mix with numbers.
  const seconds = Number(summary?.duration?.seconds ?? 0);
  const map = summary?.activityMapImage?.url;
  return (
    <span className={styles.card}>
      {map && <AppImage className={styles.map} src={map} />}
      <span className={styles.figures}>
        <span className={styles.distance}>
          <strong>{formatDistance(meters)}</strong>公里
        </span>
        <span className={styles.pace}>
          <span>{formatWorkoutDuration(seconds)}</span>
          <span>{formatPace(meters, seconds)}</span>
        </span>
      </span>
    </span>
  );
}
