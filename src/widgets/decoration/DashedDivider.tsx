import styles from './decoration.module.css';

/** A vertical line of dashes, spread over the height it is given. */
export function DashedDivider({ dashes }: { dashes: number }) {
  return (
    <span className={styles.dashes}>
      {Array.from({ length: dashes }, (_, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: all dashes are alike
        <i key={i} />
      ))}
    </span>
  );
}
