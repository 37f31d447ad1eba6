import styles from './stateViews.module.css';

/** A loading animation in the middle of the available space. */
export function LoadingView() {
  return (
    <div className={styles.loading} role="status" aria-label="加载中">
      <LoadingAnimation />
    </div>
  );
}

const ridge = 'M3 22 10.5 8.5 15 16.5l3-4.5 7 10';

/** A light that runs along the ridge of the logo. */
export function LoadingAnimation() {
  return (
    <svg className={styles.animation} viewBox="0 0 28 28" aria-hidden="true">
      <path className={styles.ridge} d={ridge} />
      <path className={styles.light} d={ridge} pathLength={100} />
    </svg>
  );
}
