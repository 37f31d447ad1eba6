/*
 * Fills the order page while it loads, with the card styles and picture size of `PlaceOrderBody`,
 * so that less moves when the data arrives.
 */
import { AppImage } from '#/widgets/image/AppImage';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import styles from './placeOrder.module.css';

/**
 * Serve only as keys and for the number of rows: the texts themselves are never shown.
 */
const rows = ['购票数量', '支付金额', '微信', '支付宝'];

export function PlaceOrderSkeleton() {
  return (
    <Skeleton>
      <div className={styles.card}>
        <AppImage src={undefined} width={96} height={72} radius={3} />
        <div className={styles.facts}>
          <h2>
            <SkeletonText width="85%" />
          </h2>
          <p className={styles.place}>
            <SkeletonText width={140} />
          </p>
        </div>
      </div>
      {rows.map((row) => (
        <div key={row} className={styles.rowSkeleton}>
          <SkeletonText width={72} />
          <SkeletonText width={64} />
        </div>
      ))}
    </Skeleton>
  );
}
