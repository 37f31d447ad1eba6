import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { ChevronRight } from 'lucide-react';
import type { RefundPolicy } from '#/proto/gen/peltra/campaign_pb';
import heartUrl from '#/widgets/assets/ic_guarantee_heart.svg';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import { RefundPolicyRulesCard } from './RefundPolicyRulesCard';
import styles from './refund.module.css';

interface RefundPolicySummaryTagProps {
  policy: RefundPolicy | undefined;
  startTime: Timestamp | undefined;
}

/** Marks a campaign that refunds by itself, and explains how. Without a policy there is no tag. */
export function RefundPolicySummaryTag({ policy, startTime }: RefundPolicySummaryTagProps) {
  if (!policy?.items.length) return null;

  function explain() {
    const title = (
      <span className={styles.title}>
        退款政策
        <RefundPolicyLabel />
      </span>
    );
    const rules = (
      <div className={styles.sheet}>
        <RefundPolicyRulesCard policy={policy} startTime={startTime} />
      </div>
    );
    return showAppBottomSheet(rules, { title });
  }

  return (
    <button type="button" className={styles.tag} onClick={explain}>
      <AssetIcon src={heartUrl} size={14} />
      自动退
      <ChevronRight size={12} strokeWidth={3} />
    </button>
  );
}

/** The tag without its explanation, for places that explain by themselves. */
export function RefundPolicyLabel() {
  return (
    <span className={styles.tag}>
      <AssetIcon src={heartUrl} size={14} />
      自动退
    </span>
  );
}
