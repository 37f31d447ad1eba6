/*
 * Shows a gift dialog whose picture accepts the gift and whose close button dismisses it. Both
 * buttons and the back guard end in one function, which stores the flag that checkGiftSubscription
 * reads and then closes. Accepting adds nothing but a toast, as no backend call is made here.
 */
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { useBackGuard } from '#/navigation/pageHooks';
import closeUrl from '#/widgets/assets/ic_close_trans.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import { showToastWithOptions } from '#/widgets/toast/toasts';
import pictureUrl from './assets/professional_present.svg';
import { presentShownKey } from './giftSubscription';
import styles from './present.module.css';

/** Tells the user that their club got the professional edition as a gift. Never shown again once it was closed. */
export default function ProfessionalPresentView() {
  const close = useAnswer<never>();
  useBackGuard(markAndClose);

  async function markAndClose() {
    // Stored before closing: if the write fails, close isn't reached, so the dialog doesn't go
    // away with the flag unset.
    await appKeyValueCache.putKeyValue(presentShownKey, true);
    close();
  }

  function accept() {
    showToastWithOptions(buildSuccessToastOptions('升级成功', '用专业版发个活动吧'));
    return markAndClose();
  }

  return (
    <div className={styles.stage} role="dialog" aria-modal="true" aria-label="送你的俱乐部专业版">
      <button type="button" className={styles.present} onClick={accept}>
        <img src={pictureUrl} alt="" />
        <span className={styles.words}>
          <b>送你的俱乐部专业版</b>
          <span className={styles.accept}>开心收下</span>
        </span>
      </button>
      <IconButton src={closeUrl} name="关闭" size={32} onClick={markAndClose} />
    </div>
  );
}
