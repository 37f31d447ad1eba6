import { useState } from 'react';
import closeUrl from '#/widgets/assets/ic_close_trans.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { Countdown } from '#/widgets/text/Countdown';
import offerUrl from './assets/offer.svg';
import styles from './foundingOffer.module.css';

const day = 24 * 3_600_000;

/** For somebody who is about to leave the form: it comes once a day, and stands for as long. */
export default function FoundingOfferPage() {
  const [deadline] = useState(() => new Date(Date.now() + day));
  const close = useAnswer<never>();
  return (
    <div className={styles.stage}>
      <div className={styles.dialog} role="dialog" aria-modal="true" aria-labelledby="offer">
        <img src={offerUrl} width={341} height={335} alt="" />
        <p className={styles.countdown}>
          <Countdown deadline={deadline} />
        </p>
        <h2 id="offer" className={styles.title}>
          现在入驻，送你俱乐部专业版
        </h2>
        <PillButton size="medium" className={styles.goOn} onClick={() => close()}>
          继续填写
        </PillButton>
        <div className={styles.close}>
          <IconButton src={closeUrl} name="关闭" size={32} onClick={() => close()} />
        </div>
      </div>
    </div>
  );
}
