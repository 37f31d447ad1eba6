/*
 * Walks the user through two steps inside one page. The local `step` selects an entry of the
 * `steps` table, and the single button either moves on to the second entry or closes the page with
 * true.
 */
import { useState } from 'react';
import { useClosePage } from '#/navigation/pageHooks';
import { PillButton } from '#/widgets/controls/PillButton';
import meetUrl from './assets/step_meet.svg';
import walkUrl from './assets/step_walk.svg';
import styles from './catching.module.css';

const steps = {
  step1: {
    title: '它们就躲在路边',
    picture: walkUrl,
    text: '走到 50 米以内',
    button: '下一步',
  },
  step2: {
    title: '点一下打个招呼',
    picture: meetUrl,
    text: '幻兽喜欢爱运动的人，遇见了就会跟你回家',
    button: '开始捕获吧~',
  },
};

type GettingStartedStep = keyof typeof steps;

export default function GameGettingStartedPage() {
  // Holds a key of `steps` rather than an index, so the lookup below can't miss.
  const [step, setStep] = useState<GettingStartedStep>('step1');
  const close = useClosePage();
  const { title, picture, text, button } = steps[step];
  // The `key` on the picture makes React replace the element with each step instead of changing
  // its source.
  return (
    <div className={styles.stage}>
      <div className={styles.guide} role="dialog" aria-modal="true" aria-labelledby="guide-title">
        <h1 id="guide-title" className={styles.title}>
          {title}
        </h1>
        <img key={step} className={styles.picture} src={picture} alt="" />
        <p>{text}</p>
        <PillButton
          tone="dark"
          className={styles.button}
          onClick={() => (step === 'step1' ? setStep('step2') : close(true))}
        >
          {button}
        </PillButton>
      </div>
    </div>
  );
}
