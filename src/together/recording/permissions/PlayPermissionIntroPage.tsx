/*
 * Shows the steps of one background guide, chosen by the kind in the page's arguments. Each step
 * is a numbered item with its text and a simple drawing made from the same step data, so a new
 * guide needs no change here.
 */
import { ChevronRight } from 'lucide-react';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import type { BackgroundGuideKind } from '../routes';
import { backgroundGuides, type GuideStep } from './backgroundGuides';
import styles from './permissionPages.module.css';

/** A web page can't open the phone's settings, so this page explains where to find them. */
export default function PlayPermissionIntroPage({ args: kind }: PageProps<BackgroundGuideKind>) {
  const { title, steps } = backgroundGuides[kind];
  return (
    <Page title={title}>
      <div className={styles.page}>
        <p className={styles.purpose}>
          请打开手机的设置，按以下步骤操作。列表里没有「Peltra」时，选择你使用的浏览器。
        </p>
        <ol className={styles.steps}>
          {steps.map((step) => (
            <li key={step.title}>
              {step.title}
              <StepPicture {...step} />
            </li>
          ))}
        </ol>
      </div>
    </Page>
  );
}

/** A drawing of one page of the phone's settings. */
function StepPicture({ entry, switches = [] }: GuideStep) {
  // Hidden from screen readers, since the title of the step already says what to do. A step may
  // have an entry, switches or both; the blank blocks above and below stand for the rest of the
  // settings page.
  return (
    <div className={styles.picture} aria-hidden>
      <div className={styles.other} />
      {entry && (
        <div className={styles.entry}>
          {entry}
          <ChevronRight size={16} />
        </div>
      )}
      {switches.map((name) => (
        <div key={name} className={styles.entry}>
          {name}
          <span className={styles.switch} />
        </div>
      ))}
      <div className={styles.other} />
    </div>
  );
}
