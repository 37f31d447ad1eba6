/*
 * Builds a title and a rules card from one set of refund rules and opens both in a bottom sheet,
 * whose promise goes back to the caller.
 */
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import { RefundPolicyLabel } from './RefundPolicyLabel';
import { RefundPolicyRulesCard } from './RefundPolicyRulesCard';
import styles from './refund.module.css';
import type { RefundRules } from './refundTiers';

/** Explains the refund percentages and their deadlines. */
export function showRefundPolicySheet(rules: RefundRules): Promise<unknown> {
  // Rules with only a deadline get the plain title, without the label.
  const title = (
    <span className={styles.title}>
      退款政策
      {rules.policy && <RefundPolicyLabel />}
    </span>
  );
  const table = (
    <div className={styles.sheet}>
      <RefundPolicyRulesCard {...rules} />
    </div>
  );
  return showAppBottomSheet(table, { title });
}
