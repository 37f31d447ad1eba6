import { ChevronRight } from 'lucide-react';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { WeChatBindingViewModel } from './WeChatBindingViewModel';
import styles from './weChatBindingRow.module.css';

export function WeChatBindingRow() {
  const model = usePageViewModel(() => new WeChatBindingViewModel());
  const { isBound, isBinding } = model;
  const [tap, isBusy] = useBusyAction(() => (isBound ? model.unbindWeChat() : model.bindWeChat()));
  return (
    <button
      type="button"
      className={styles.row}
      onClick={tap}
      disabled={isBinding}
      aria-busy={isBusy || isBinding}
    >
      <span className={styles.title}>绑定微信</span>
      {isBinding && '绑定中...'}
      {isBound && '已绑定'}
      <ChevronRight className={styles.arrow} size={16} aria-hidden />
    </button>
  );
}
