/*
 * Turns taps into commands for the workout, and times the countdown before it. Each tap passes
 * through one wrapper, which drops stray touches and commands that the current status refuses
 * before it runs the action.
 */
import { Play, Square } from 'lucide-react';
import { type MouseEvent, useEffect, useEffectEvent, useRef } from 'react';
import { useValue } from '#/widgets/viewModel/hooks';
import { isStrayTouch, refuseCommand, type WorkoutCommand } from '../recorder/recordingStatus';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';
import styles from './recordingControls.module.css';

/** The buttons to pause, or to stop and resume. Large enough for a thumb in a glove. */
export function RecordingControls({ play }: { play: TogetherPlayViewModel }) {
  const status = useValue(play.status);
  const isPaused = status === 'suspend';
  // Shared by the three buttons, so a second tap that lands on another button is checked against
  // the first.
  const lastTouchAt = useRef<number>(undefined);
  /** Ignores double taps, by the timestamp of the event. */
  const run = (command: WorkoutCommand, action: () => unknown) => (event: MouseEvent) => {
    if (isStrayTouch(event.timeStamp, lastTouchAt.current)) return;
    // Asks the store again, because the status may have changed since this render.
    if (refuseCommand(command, play.status.getValue())) return;
    // Only accepted taps are noted, so a refused one doesn't hold up the next.
    lastTouchAt.current = event.timeStamp;
    action();
  };
  // Stop and resume stay mounted but inert outside a pause, so they can't be tapped or focused
  // then.
  return (
    <div className={styles.controls} data-status={status}>
      <div className={styles.arc} />
      <button
        type="button"
        className={`${styles.button} ${styles.stop}`}
        aria-label="结束"
        inert={!isPaused}
        onClick={run('stop', () => play.stopWorkout())}
      >
        <Square size={24} fill="currentColor" aria-hidden />
      </button>
      <button
        type="button"
        className={`${styles.button} ${styles.resume}`}
        aria-label="继续"
        inert={!isPaused}
        onClick={run('resume', () => play.resumeWorkout())}
      >
        <Play size={28} fill="currentColor" aria-hidden />
      </button>
      {status === 'ongoing' && (
        <button
          type="button"
          className={`${styles.button} ${styles.pause}`}
          aria-label="暂停"
          onClick={run('pause', () => play.pauseWorkout())}
        >
          | |
        </button>
      )}
    </div>
  );
}

const countdownMs = 1500;

/** Shows the countdown before a workout. */
export function Countdown({ onEnd }: { onEnd: () => void }) {
  // Calls the onEnd of the latest render. As an effect dependency, a new function from the parent
  // would restart the 1500 ms.
  const end = useEffectEvent(onEnd);
  useEffect(() => {
    const timer = setTimeout(() => end(), countdownMs);
    // If the countdown is removed early, onEnd isn't called.
    return () => clearTimeout(timer);
  }, []);
  return (
    <div className={styles.countdown} role="status">
      <strong>READY</strong>
      <strong>GO!</strong>
    </div>
  );
}
