import styles from './decoration.module.css';

/** A vertical dashed line that fills the height of its parent. */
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
