import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { SettingsMenuRow } from '../settings/SettingsMenuRow';
import { WeChatBindingViewModel } from './WeChatBindingViewModel';

export function WeChatBindingRow() {
  const model = usePageViewModel(() => new WeChatBindingViewModel());
  const { isBound, isBinding } = model;
  return (
    <SettingsMenuRow
      title="绑定微信"
      detail={isBinding ? '绑定中...' : isBound ? '已绑定' : undefined}
      isWaiting={isBinding}
      onClick={() => (isBound ? model.unbindWeChat() : model.bindWeChat())}
    />
  );
}
