import { useEffect, useRef, useState } from 'react';
import { usePageInSight } from '#/navigation/pageHooks';
import { padTwoDigits } from '../format/numbers';
import { countSecondsLeft, msToNextSecond } from './secondsLeft';
import styles from './text.module.css';

/**
 * The remaining seconds, updated every second while the page is visible; undefined without a deadline. Calls `onEnd`
 * once per deadline. If that passes while the page is hidden, `onEnd` runs when it is visible again.
 */
function useCountdown(deadline: Date | undefined, onEnd?: () => void): number | undefined {
  const [now, setNow] = useState(Date.now);
  const isInSight = usePageInSight();
  const time = deadline?.getTime();
  const latestOnEnd = useRef(onEnd);
  const endedTime = useRef<number>(undefined);

  useEffect(() => {
    latestOnEnd.current = onEnd;
  });
  useEffect(() => {
    if (!isInSight || time === undefined) return;
    const end = new Date(time);
    let timer: ReturnType<typeof setTimeout> | undefined;

    function tick() {
      const current = Date.now();
      setNow(current);
      const left = countSecondsLeft(end, current);
      if (left) {
        timer = setTimeout(tick, msToNextSecond(end, current));
      } else if (left === 0 && endedTime.current !== time) {
        endedTime.current = time;
        latestOnEnd.current?.();
      }
    }

    tick();
    return () => clearTimeout(timer);
  }, [isInSight, time]);

  return countSecondsLeft(deadline, now);
}

interface CountdownProps {
  deadline: Date | undefined;
  onEnd?: () => void;
}

/** 24 时 00 分 00 秒 */
export function Countdown({ deadline, onEnd }: CountdownProps) {
  const left = useCountdown(deadline, onEnd);
  if (left === undefined) return null;
  return (
    <span className={styles.countdown} role="timer">
      <b>{padTwoDigits(Math.floor(left / 3600))}</b> 时{' '}
      <b>{padTwoDigits(Math.floor(left / 60) % 60)}</b> 分 <b>{padTwoDigits(left % 60)}</b> 秒
    </span>
  );
}
