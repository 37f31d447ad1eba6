/**
 * `readying` is the countdown, `suspend` a pause. A finished workout leaves `none`: the recorder is free
 * for the next one.
 */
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

/** Why a command can't be carried out now; none when it can. */
export function refuseCommand(
  command: WorkoutCommand,
  status: RecordingStatus,
): string | undefined {
  if (command === 'stop' && status === 'none') return '活动不存在';
  return status === allowed[command] ? undefined : refusals[command];
}

/** The buttons slide for as long. */
const minTouchPauseMs = 300;

/**
 * Whether a touch is the second one of a wet finger, which was meant for the button before. Both are times of
 * the touch itself: a busy phone may tell of it when the buttons have come to rest.
 */
export const isStrayTouch = (touchedAt: number, lastTouchAt: number | undefined): boolean =>
  lastTouchAt !== undefined && touchedAt - lastTouchAt < minTouchPauseMs;
