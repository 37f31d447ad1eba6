import { FormRow } from '#/widgets/row/FormRow';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { EditorViewModel } from '../EditorViewModel';
import { isLocked } from './gates';
import styles from './groups.module.css';
import { lockedText } from './passGate';
import { chooseRefundPolicy } from './refundPolicySheet';

/** One rule for all groups; it stands in a `FormSection` of the professional template. */
export function RefundPolicyRow({ model }: { model: EditorViewModel }) {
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
