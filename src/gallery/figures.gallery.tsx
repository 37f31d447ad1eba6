/*
 * Shows a countdown over a day, over five seconds, and with no deadline. Offer keeps the deadline
 * in state, so its button starts the same span again, counted from the click.
 */
import { useState } from 'react';
import { PillButton } from '#/widgets/controls/PillButton';
import { Countdown } from '#/widgets/text/Countdown';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';

function Offer({ seconds }: { seconds: number }) {
  // The function form computes the deadline on mount only; a plain call would work out a new one
  // on each render and throw it away.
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
  // Date counts in milliseconds: 5 seconds add 5000 to the present time.
  return new Date(Date.now() + seconds * 1000);
}

export const examples = {
  'Countdown, of a day': <Offer seconds={24 * 60 * 60} />,
  'Countdown, of five seconds': <Offer seconds={5} />,
  'Countdown, without a deadline: nothing': <Countdown deadline={undefined} />,
};
