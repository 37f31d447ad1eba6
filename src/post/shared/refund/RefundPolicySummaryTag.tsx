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

/** Marks a campaign that refunds by itself, and explains how. Without a policy there is no tag. */
export function RefundPolicySummaryTag({ policy, startTime }: RefundPolicySummaryTagProps) {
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
