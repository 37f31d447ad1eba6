/*
 * Shows a resting panel with a long list above a page that has a button of its own. Both the page
 * button and the list rows answer with a toast, which shows which of the two received a tap.
 */
import { useState } from 'react';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import { RestingPanel } from '#/widgets/panel/RestingPanel';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';

export const widgets = ['RestingPanel'];

/**
 * Names run from 第1条路线 to 第24条路线. They double as React keys in the list, so they must stay unique.
 */
const routes = Array.from({ length: 24 }, (_, index) => `第${index + 1}条路线`);

/** The panel over a page that stays usable, like the map. */
export default function PanelPage() {
  // The page owns the expanded state: the panel reports a change through onChange and gets the new
  // value back as isExpanded.
  const [isExpanded, setExpanded] = useState(false);
  return (
    <main className={styles.behind}>
      <PageAppBar title="panel" />
      <PillButton size="small" onClick={() => showTextToast('地图')}>
        点地图
      </PillButton>
      <RestingPanel
        name="路线"
        collapsedHeight={331}
        topGap={94}
        isExpanded={isExpanded}
        onChange={setExpanded}
      >
        <ul className={`${styles.index} ${styles.inPanel}`}>
          {routes.map((name) => (
            <li key={name}>
              <button type="button" onClick={() => showTextToast(name)}>
                {name}
              </button>
            </li>
          ))}
        </ul>
      </RestingPanel>
    </main>
  );
}
