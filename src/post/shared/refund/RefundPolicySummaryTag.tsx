/*
 * Draws a small button for a refund policy and passes that policy and the start time on to the
 * sheet. It hands over no price, so the table in the sheet has no column of amounts.
 */
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { ChevronRight } from 'lucide-react';
import type { RefundPolicy } from '#/proto/gen/peltra/campaign_pb';
import heartUrl from '#/widgets/assets/ic_guarantee_heart.svg';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import styles from './refund.module.css';
import { showRefundPolicySheet } from './refundPolicySheet';

interface RefundPolicySummaryTagProps {
  policy: RefundPolicy | undefined;
  startTime: Timestamp | undefined;
}

/** Marks a campaign with automatic refunds. A tap explains them. Renders nothing without a policy. */
export function RefundPolicySummaryTag({ policy, startTime }: RefundPolicySummaryTagProps) {
  // A policy with an empty item list counts as no policy, just like undefined.
  if (!policy?.items.length) return null;
  return (
    <button
      type="button"
      className={styles.tag}
      onClick={() => showRefundPolicySheet({ policy, startTime })}
    >
      <AssetIcon src={heartUrl} size={14} />
      自动退
      <ChevronRight size={12} strokeWidth={3} />
    </button>
  );
}
