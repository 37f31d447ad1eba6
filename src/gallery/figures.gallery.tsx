import { useState } from 'react';
import { PillButton } from '#/widgets/controls/PillButton';
import { Countdown } from '#/widgets/text/Countdown';
import { FigureGrid } from '#/widgets/text/FigureGrid';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';

const press = () => showTextToast('按下了');
const workout = [
  { caption: '公里', value: '12.05' },
  { caption: '步数', value: 18204 },
  { caption: '用时', value: '02:05:09' },
  { caption: '千卡', value: 648 },
];

function Offer({ seconds }: { seconds: number }) {
  const [deadline, setDeadline] = useState(() => inSeconds(seconds));
  return (
    <div className={styles.row}>
      <Countdown deadline={deadline} onEnd={() => showTextToast('时间到了')} />
      <PillButton size="small" onClick={() => setDeadline(inSeconds(seconds))}>
        重新开始
      </PillButton>
    </div>
  );
}

function inSeconds(seconds: number): Date {
  return new Date(Date.now() + seconds * 1000);
}

export const examples = {
  FigureGrid: (
    <FigureGrid
      figures={[
        { caption: '关注', value: 12, onClick: press },
        { caption: '粉丝', value: 3048, onClick: press },
        { caption: '夸过我', value: 0 },
      ]}
    />
  ),
  'FigureGrid, with looks of its own': <FigureGrid className={styles.dark} figures={workout} />,
  'FigureGrid, in columns': <FigureGrid figures={workout} columns={2} />,
  'Countdown, of a day': <Offer seconds={24 * 60 * 60} />,
  'Countdown, of five seconds': <Offer seconds={5} />,
  'Countdown, without a deadline: nothing': <Countdown deadline={undefined} />,
};
