import { X } from 'lucide-react';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { useValue } from '#/widgets/viewModel/hooks';
import type { RecordingGap, TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';
import styles from './workoutNotices.module.css';

/** What the person must know of their record: it lacks a part, or isn't safe yet. */
export function WorkoutNotices({ play }: { play: TogetherPlayViewModel }) {
  const gap = useValue(play.gap);
  const isStoreFailing = useValue(play.isStoreFailing);
  return (
    <div className={styles.notices} role="status">
      {isStoreFailing && (
        <p>手机暂时存不下运动记录，正在重试。请别关闭页面，并清理一些手机空间。</p>
      )}
      {gap && (
        <p>
          {describeGap(gap)}
          <IconLabelButton
            className={styles.close}
            icon={<X size={20} aria-hidden />}
            name="知道了"
            onClick={() => play.gap.setValue(undefined)}
          />
        </p>
      )}
    </div>
  );
}

function describeGap({ from, until }: RecordingGap): string {
  const seconds = Math.round((until.getTime() - from.getTime()) / 1000);
  const length = seconds < 60 ? `${seconds} 秒` : `${Math.round(seconds / 60)} 分钟`;
  const time = formatDateWithPattern(from, DateDisplayFormat.hourOnly);
  return `${time} 起有 ${length}页面不在前台，这段路没有记下来。`;
}
