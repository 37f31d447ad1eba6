/*
 * Shows the binding state in one row, whose tap starts the opposite change.
 */
import { FormRow } from '#/widgets/row/FormRow';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { WeChatBindingViewModel } from './WeChatBindingViewModel';

export function WeChatBindingRow() {
  const model = usePageViewModel(() => new WeChatBindingViewModel());
  const { isBound, isBinding } = model;
  // A running binding takes precedence over the stored state in the hint.
  return (
    <FormRow
      title="绑定微信"
      hint={isBinding ? '绑定中...' : isBound ? '已绑定' : undefined}
      isWaiting={isBinding}
      onClick={() => (isBound ? model.unbindWeChat() : model.bindWeChat())}
    />
  );
}
