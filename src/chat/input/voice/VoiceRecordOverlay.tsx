import { useRef, useState } from 'react';
import { formatPlayTime } from '#/widgets/media/formatPlayTime';
import { describeRecording } from './describeRecording';
import styles from './voice.module.css';

interface VoiceRecordOverlayProps {
  seconds: number;
  bars: readonly number[];
  /** Releasing the finger now discards the clip. */
  willCancel: boolean;
}

export function VoiceRecordOverlay({ seconds, bars, willCancel }: VoiceRecordOverlayProps) {
  return (
    <div className={styles.overlay} data-cancels={willCancel}>
      <time>{formatPlayTime(seconds)}</time>
      <Waveform bars={bars} />
      <p role="status">{describeRecording(seconds, willCancel)}</p>
    </div>
  );
}

/** Animated bars. They change to the newest values at the low point of the animation. */
function Waveform({ bars }: { bars: readonly number[] }) {
  const [shownBars, setShownBars] = useState(bars);
  const strokes = useRef(0);

  function countStroke() {
    strokes.current++;
    if (strokes.current % 2 === 0) setShownBars(bars);
  }

  return (
    <div className={styles.waveform} onAnimationIteration={countStroke} aria-hidden>
      {shownBars.map((height, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the bars stay where they are
        <span key={place} style={{ '--height': height }} />
      ))}
    </div>
  );
}
