import { X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { locationProvider } from '#/platform/location/locationProvider';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { useValue } from '#/widgets/viewModel/hooks';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';
import { describeGap } from './workoutFigures';
import styles from './workoutNotices.module.css';

interface WorkoutNoticesProps {
  play: TogetherPlayViewModel;
  isSharing: boolean;
}

/** Notices during a workout: missing positions, a failed write, or that others see the user's position. */
export function WorkoutNotices({ play, isSharing }: WorkoutNoticesProps) {
  const gap = useValue(play.gap);
  const isStoreFailing = useValue(play.isStoreFailing);
  return (
    <div className={styles.notices} role="status">
      {isStoreFailing && (
        <p>手机暂时存不下运动记录，正在重试。请别关闭页面，并清理一些手机空间。</p>
      )}
      <PositionNotice />
      {gap && <Notice text={describeGap(gap)} onClose={() => play.gap.setValue(undefined)} />}
      {isSharing && <SharingNotice />}
    </div>
  );
}

/** Phones also report errors that are over in a moment. */
const searchingMs = 5000;

/** Shown after an error without a new position, until one comes. */
function PositionNotice() {
  const [isLost, setLost] = useState(false);
  useEffect(() => {
    const { locationErrorStream, currentLocationStream } = locationProvider;
    return locationErrorStream.listen(async () => {
      if (!(await currentLocationStream.waitForNext(searchingMs))) setLost(true);
    });
  }, []);
  useEffect(() => locationProvider.currentLocationStream.listen(() => setLost(false)), []);
  return isLost && <p>收不到位置，请检查手机的定位和位置权限。</p>;
}

const toldKey = 'sharing_told';

/** Shown only in the first workout. Sharing is on by default. */
function SharingNotice() {
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    const { box } = userKeyValueCache;
    void box.readKeyValueBool(toldKey).then((isTold) => {
      setShown(!isTold);
      return box.putKeyValue(toldKey, true);
    });
  }, []);
  if (!isShown) return null;
  const text = '附近的人和队友能看到你在哪，想悄悄走就关掉右边的“共享位置”。';
  return <Notice text={text} onClose={() => setShown(false)} />;
}

const Notice = ({ text, onClose }: { text: string; onClose: () => void }) => (
  <p>
    {text}
    <IconLabelButton
      className={styles.close}
      icon={<X size={20} aria-hidden />}
      name="知道了"
      onClick={onClose}
    />
  </p>
);
