import type { ReactNode } from 'react';
import { IconLabelButton } from '../controls/IconLabelButton';
import styles from './map.module.css';

interface MapButtonProps {
  icon: ReactNode;
  /** The label for screen readers. */
  name: string;
  onClick: () => unknown;
  /** Sets the position on the map. */
  className?: string | undefined;
}

/** A round button over a map. */
export const MapButton = ({ className = '', ...button }: MapButtonProps) => (
  <IconLabelButton className={`${styles.button} ${className}`} {...button} />
);
