import type { ReactNode } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import hiUrl from '../assets/hi.svg';
import styles from './login.module.css';

/** The layout of the pages that ask for a phone number or a code. */
export function AuthPage({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className={styles.authPage}>
      <PageAppBar />
      <main className={styles.authContent}>
        <img src={hiUrl} width={64} height={60} alt="" />
        <PageTitle className={styles.authTitle}>{title}</PageTitle>
        {children}
      </main>
    </div>
  );
}
