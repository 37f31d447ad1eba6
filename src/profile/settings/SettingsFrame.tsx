/*
 * Puts a titled app bar above a container for groups of rows, so that the settings pages share one
 * look.
 */
import type { ReactNode } from 'react';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import styles from './settings.module.css';

/** The layout of all settings pages. */
export function SettingsFrame({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Page bar={<PageAppBar title={title} className={styles.bar} />}>
      <div className={styles.groups}>{children}</div>
    </Page>
  );
}
