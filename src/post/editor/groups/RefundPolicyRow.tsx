/*
 * Shows the refund policy of the whole campaign and opens the sheet that changes it.
 */
import { FormRow } from '#/widgets/row/FormRow';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { EditorViewModel } from '../EditorViewModel';
import { chooseRefundPolicy } from './chooseRefundPolicy';
import { isLocked } from './gates';
import styles from './groups.module.css';
import { lockedText } from './passGate';

/** One refund rule for all groups. Place it in a `FormSection`. */
export function RefundPolicyRow({ model }: { model: EditorViewModel }) {
  // No group is passed to `isLocked` below, because this lock covers the whole campaign: editing a
  // published one locks the row even if groups were added.
  const { state, refundText } = useViewModel(model);
  return (
    <FormRow
      title="退款政策"
      value={refundText && <span className={styles.refundText}>{refundText}</span>}
      hint="请选择"
      lockedReason={isLocked('refundPolicy', state.mode) ? lockedText : undefined}
      onClick={() => chooseRefundPolicy(model)}
    />
  );
}
