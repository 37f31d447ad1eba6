/** `readying` is the countdown, `suspend` a pause. After a workout, the status is `none` again. */
export type RecordingStatus = 'none' | 'readying' | 'ongoing' | 'suspend';

export type WorkoutCommand = 'begin' | 'pause' | 'resume' | 'stop';

const allowed: Record<WorkoutCommand, RecordingStatus> = {
  begin: 'readying',
  pause: 'ongoing',
  resume: 'suspend',
  stop: 'suspend',
};

const refusals: Record<WorkoutCommand, string> = {
  begin: '活动状态错误',
  pause: '不允许暂停未开始的活动',
  resume: '不允许继续未暂停的活动',
  stop: '活动状态不对',
};

/** The reason why a command isn't allowed now. Undefined when it is. */
export function refuseCommand(
  command: WorkoutCommand,
  status: RecordingStatus,
): string | undefined {
  if (command === 'stop' && status === 'none') return '活动不存在';
  return status === allowed[command] ? undefined : refusals[command];
}

/** The duration of the buttons' animation. */
const minTouchPauseMs = 300;

/**
 * Debounces double taps: the buttons change places after the first one. Both arguments are event timestamps, since a
 * busy phone may deliver the event late.
 */
export const isStrayTouch = (touchedAt: number, lastTouchAt: number | undefined): boolean =>
  lastTouchAt !== undefined && touchedAt - lastTouchAt < minTouchPauseMs;
