/*
 * Renders a warning that shows the host of `url` in bold and leaves the decision to the caller
 * through `onAgree`.
 */
import commonErrorUrl from '#/navigation/assets/error_common.svg';
import { StateView } from '#/widgets/stateViews/StateView';
import styles from './foreignAddressQuestion.module.css';

interface ForeignAddressQuestionProps {
  /**
   * Must be absolute: `new URL` throws on a relative address, and it runs during rendering.
   */
  url: string;
  onAgree: () => unknown;
}

/** Asks the user before a link from outside shows something from another host. */
export function ForeignAddressQuestion({ url, onAgree }: ForeignAddressQuestionProps) {
  return (
    <StateView
      picture={commonErrorUrl}
      title="要打开外部网页吗？"
      message={
        <>
          <b className={styles.host}>{new URL(url).host}</b>
          这不是Peltra的网页。请不要在上面填写手机号、验证码和密码。
        </>
      }
      buttonText="继续打开"
      onAction={onAgree}
    />
  );
}
