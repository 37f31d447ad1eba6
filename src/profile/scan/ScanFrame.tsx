import styles from './scan.module.css';

/** The mark of one corner, rotated for the other three. */
const corner = 'M0 50V12Q0 0 12 0H50';

export function ScanFrame() {
  return (
    <svg className={styles.frame} viewBox="0 0 250 250" aria-hidden="true">
      {[0, 90, 180, 270].map((angle) => (
        <path key={angle} d={corner} transform={`rotate(${angle} 125 125)`} />
      ))}
    </svg>
  );
}
