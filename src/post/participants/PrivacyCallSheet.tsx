/*
 * Shows the number that the organiser calls from, with buttons to change it, to call, and to copy
 * the relay number. The view model holds both numbers and makes the calls; the component only
 * renders them. A number from the editor goes to callFrom, which calls at once.
 */
import { PillButton } from '#/widgets/controls/PillButton';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { copyText } from '#/widgets/toast/copyText';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { callNotice, callTitle, showCallerNumberEditor } from './CallerNumberEditor';
import { formatCallerNumber } from './callerNumber';
import { type ContactTarget, PrivacyCallViewModel } from './PrivacyCallViewModel';
import styles from './participants.module.css';

export const showPrivacyCallSheet = (target: ContactTarget) =>
  showTitledBottomSheet(callTitle, 311, <PrivacyCall target={target} />);

function PrivacyCall({ target }: { target: ContactTarget }) {
  const model = usePageViewModel(() => new PrivacyCallViewModel(target));
  // An undefined callerNumber renders as an empty line, '' as 本机号码, and "138****5678" as
  // "138-****-5678". The copy button has no text while privacyNumber is empty.
  const { callerNumber, privacyNumber } = model;

  async function changeCallerNumber() {
    const number = await showCallerNumberEditor();
    // Without a number from the editor, the old one stays and no call starts.
    if (number) await model.callFrom(number);
  }

  return (
    <div className={styles.call}>
      <p className={styles.notice}>{callNotice}</p>
      <p className={styles.number}>
        {callerNumber === '' ? '本机号码' : formatCallerNumber(callerNumber ?? '')}
      </p>
      <button type="button" className={styles.change} onClick={changeCallerNumber}>
        更换拨号号码
      </button>
      <PillButton tone="dark" onClick={model.call}>
        立即呼叫
      </PillButton>
      {/* Some devices can't make calls. */}
      <button type="button" className={styles.copy} onClick={() => copyText(privacyNumber)}>
        {privacyNumber && `没有拨出？复制加密号码 ${formatCallerNumber(privacyNumber)}`}
      </button>
    </div>
  );
}
