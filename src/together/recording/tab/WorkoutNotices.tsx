import { X } from 'lucide-react';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { useValue } from '#/widgets/viewModel/hooks';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';
import { describeGap } from './workoutFigures';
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
