import type { ReactNode } from 'react';
import styles from './placeWords.module.css';

interface PlaceWordsProps {
  /** Inherits the font of the row. */
  name: ReactNode;
  address: ReactNode;
}

/** Name and address, each with two lines at most. Places without an address often have their name there. */
export function PlaceWords({ name, address }: PlaceWordsProps) {
  return (
    <span className={styles.words}>
      <span className={styles.name}>{name}</span>
      {address && address !== name && <span className={styles.address}>{address}</span>}
    </span>
  );
}
