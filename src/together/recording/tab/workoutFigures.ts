/*
 * Turns the numbers of a workout into Chinese texts for the screen. describeWorkout gives
 * distance, steps, time and energy in this fixed order, and zeros if there is no activity yet.
 * describeGap tells when a gap began, how long it was and whether its way was counted.
 */
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import type { RecordingGap } from '../recorder/recordingGap';
import { formatFigure, formatWorkoutClock } from '../shared/workoutTexts';
import type { LocalActivityRecord } from '../store/localActivity';

interface WorkoutFigure {
  value: string;
  label: string;
}

/** Shorter distances are shown in metres. */
const countedInMeters = 100;

/** The figures of a running workout, as texts. */
export function describeWorkout(
  activity:
    | Pick<
        LocalActivityRecord,
        'totalDistanceMeter' | 'totalStepCount' | 'duration' | 'activeCalories'
      >
    | undefined,
): WorkoutFigure[] {
  const {
    totalDistanceMeter: meters = 0,
    totalStepCount = 0,
    duration = 0,
    activeCalories = 0,
  } = activity ?? {};
  // 0 is left out, so a workout starts with 0.00 kilometres and not with metres.
  const isShort = meters > 0 && meters < countedInMeters;
  return [
    {
      value: formatFigure(isShort ? meters : meters / 1000, 2),
      label: isShort ? '米' : '公里',
    },
    { value: formatFigure(Math.floor(totalStepCount)), label: '步数' },
    { value: formatWorkoutClock(Math.floor(duration / 1000)), label: '用时' },
    { value: formatFigure(activeCalories / 1000), label: '千卡' },
  ];
}

export function describeGap({ from, until, isCounted }: RecordingGap): string {
  const time = formatDateWithPattern(from, DateDisplayFormat.hourOnly);
  const length = describeLength((until.getTime() - from.getTime()) / 1000);
  const way = isCounted ? '按直线计算' : '没有记下来';
  return `${time} 起有 ${length}页面不在前台，这段路${way}。`;
}

function describeLength(seconds: number): string {
  // The limit is 59.5 because from there on rounding would give 60 seconds.
  if (seconds < 59.5) return `${Math.round(seconds)} 秒`;
  const minutes = Math.round(seconds / 60);
  // Compares the rounded minutes, so 60 minutes are never shown. Hours are rounded too: 90 minutes
  // become 2 hours.
  return minutes < 60 ? `${minutes} 分钟` : `${Math.round(minutes / 60)} 小时`;
}
