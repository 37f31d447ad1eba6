import { navigation } from '#/navigation/navigator';
import { ConfirmDialogView } from '#/widgets/dialog/ConfirmDialogView';
import styles from './placeOrder.module.css';

/** Only its button closes it: a second tap on the page's button must neither close it nor pay. */
export const showNewTermsDialog = (newTerms: string): Promise<unknown> =>
  navigation.pushOverlay(
    <ConfirmDialogView
      title="活动有变化"
      // A message is cut after six lines, and the price comes last.
      message=""
      content={<p className={styles.newTerms}>{`${newTerms}\n请看过后再支付`}</p>}
      maxHeight={400}
      confirmText="知道了"
      cancelText=""
    />,
    { barrier: 'var(--color-barrier)', closesOnBarrierTap: false },
  );
