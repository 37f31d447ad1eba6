/*
 * Renders a modal card that shows the copied text, with a button that opens WeChat and another
 * that closes the card. Both give the answer 'left', so code that waits for the answer can't tell
 * which one was pressed.
 */
import { CircleCheck, MessageCircle } from 'lucide-react';
import closeUrl from '#/widgets/assets/ic_close_trans.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { openWeChatApp } from '#/widgets/wechat/weChat';
import styles from './contactCopiedDialog.module.css';

/** Shown after the organiser's WeChat id was copied. The user must paste it in WeChat. */
export function ContactCopiedDialog({ text }: { text: string }) {
  const answer = useAnswer();
  function goToWeChat() {
    // The answer comes before the call to WeChat, so the dialog's result doesn't depend on whether
    // the app opens.
    answer('left');
    return openWeChatApp();
  }
  return (
    <div className={styles.stage} role="dialog" aria-modal="true" aria-labelledby="copied">
      <section className={styles.card}>
        <h2 id="copied">
          <CircleCheck size={28} aria-hidden />
          主理人微信号码已复制
        </h2>
        <p>{text}</p>
        <IconLabelButton
          className={styles.weChat}
          icon={<MessageCircle size={24} fill="currentColor" aria-hidden />}
          label="去微信添加好友"
          placement="left"
          spacing={8}
          onClick={goToWeChat}
        />
      </section>
      <IconButton src={closeUrl} name="关闭" size={32} onClick={() => answer('left')} />
    </div>
  );
}
