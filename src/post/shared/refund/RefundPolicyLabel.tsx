import heartUrl from '#/widgets/assets/ic_guarantee_heart.svg';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import styles from './refund.module.css';

/** Marks automatic refunds, which need no approval. */
export function RefundPolicyLabel() {
  return (
    <span className={styles.tag}>
      <AssetIcon src={heartUrl} size={14} />
      自动退
    </span>
  );
}
