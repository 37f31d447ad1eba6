/*
 * Lets the user switch clubs and closes itself one second after the last switch. Each success
 * raises a counter, which restarts the effect that holds the timer.
 */
import { useEffect, useState } from 'react';
import { useClosePage, usePageVisibility } from '#/navigation/pageHooks';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { showTextToast } from '#/widgets/toast/toasts';
import { ManagedClubChooser } from './ManagedClubChooser';
import styles from './managedClubs.module.css';

export default function ManagedClubSwitchPage() {
  // A count, not a flag: a second switch must change the value, or the first timer would run on.
  // Zero means no switch yet.
  const [switches, setSwitches] = useState(0);
  const isVisible = usePageVisibility();
  const close = useClosePage();

  // Closes the page when the toast has been read, unless another switch or page comes first.
  useEffect(() => {
    // Returning to the page after a switch starts a full second again.
    if (!switches || !isVisible) return;
    const timer = setTimeout(() => close(), 1000);
    return () => clearTimeout(timer);
  }, [switches, isVisible, close]);

  return (
    <Page bar={<PageAppBar className={styles.bar} title="切换俱乐部" />}>
      <p className={styles.tip}>TIPS：发活动时，请先切换对应俱乐部~</p>
      <ManagedClubChooser
        onChosen={() => {
          showTextToast('切换成功，即将返回');
          setSwitches((count) => count + 1);
        }}
      />
    </Page>
  );
}
