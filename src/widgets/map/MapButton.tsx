import type { ReactNode } from 'react';
import { IconLabelButton } from '../controls/IconLabelButton';
import styles from './map.module.css';

interface MapButtonProps {
  icon: ReactNode;
  /** What the button does, for those who can't see it. */
  name: string;
  onClick: () => unknown;
  /** Gives it its place. */
  className?: string | undefined;
}

/** A round button over a map. */
export const MapButton = ({ className = '', ...button }: MapButtonProps) => (
  <IconLabelButton className={`${styles.button} ${className}`} {...button} />
);
