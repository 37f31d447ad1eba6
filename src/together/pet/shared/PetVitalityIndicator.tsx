import { useRef, useState } from 'react';
import { useIsVisible } from '#/widgets/viewModel/useIsVisible';
import styles from './petStats.module.css';
import { maxVitality } from './petViews';
import { VitalityStar, type VitalityStarProps } from './VitalityStar';
import { listVitalityStars } from './vitalityStars';

interface PetVitalityIndicatorProps {
  value: number;
  /** The vitality after the selected meal. */
  preview?: number;
  starSize: number;
}

/** Five stars for the vitality of a pet. They are animated when it changes. */
export function PetVitalityIndicator({ value, preview, starSize }: PetVitalityIndicatorProps) {
  const [startValue] = useState(value);
  return (
    <span
      // A new key restarts the animations.
      key={value}
      className={styles.stars}
      style={{ '--star': `${starSize}px` }}
      role="img"
      aria-label={`活力 ${Math.min(value, maxVitality)}/${maxVitality}`}
    >
      {listVitalityStars(value, preview).map(({ kind, isPreview }, index) => {
        const Star = isPreview ? BlinkingStar : VitalityStar;
        // biome-ignore lint/suspicious/noArrayIndexKey: a star is its place
        return <Star key={index} kind={kind} isPlaying={value !== startValue} />;
      })}
    </span>
  );
}

function BlinkingStar({ kind }: Pick<VitalityStarProps, 'kind'>) {
  const star = useRef<HTMLSpanElement>(null);
  const isSeen = useIsVisible(star);
  return (
    <span ref={star} className={styles.blinking} data-seen={isSeen}>
      <VitalityStar kind="default" isPlaying={false} />
      <VitalityStar kind={kind} isPlaying={false} />
    </span>
  );
}
